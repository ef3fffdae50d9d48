import { removeFollowUp, type FollowUpFamily } from '@/areas/followUps/api'
import { removalMark } from '@/areas/followUps/rules/removal'
import type { Area } from '../../area'
import { answer } from '../../context'
import { Table } from '../../table'
import { removeOwnFollowUp, type FollowUp } from './actions'

declare module '../../store' {
  interface Records {
    followUps: Table<FollowUp, 'record'>
  }
}

/** Where the right depends on the record, as with houses and leads, the record's own area answers. */
const removalHandlers = (Object.keys(removeFollowUp) as FollowUpFamily[]).flatMap(family => {
  const mark = removalMark(family)
  return mark
    ? answer(removeFollowUp[family], ({ id }, context) => removeOwnFollowUp(context, family, id, () => mark))
    : []
})

export const followUps: Area = {
  records: () => ({ followUps: new Table({ record: note => note.bizId }) }),
  handlers: [removalHandlers],
}
