import { dictionaryListDict, listEnableDictByLable, listFeeSubjectWithoutRentalFee } from '@/core/api/dictionaries'

/** Which fee subjects are offered. */
export interface SubjectChoice {
  withoutRent?: boolean
  /** Only the groups with these labels. */
  groups?: string[]
  /** Shown, but not to be chosen. */
  disabled?: readonly string[]
  hidden?: readonly string[]
  /** Nothing else is offered. */
  only?: readonly string[]
}

export async function askSubjects({ withoutRent, groups, only }: SubjectChoice) {
  if (groups) return dictionaryListDict({ lableList: groups, onlyEnable: 1 })
  const reply = await (withoutRent ? listFeeSubjectWithoutRentalFee() : listEnableDictByLable({ lable: 'FEESUBJECT' }))
  if (!only) return reply
  const data = reply.data?.map(group => ({ ...group, metaList: group.metaList.filter(({ id }) => only.includes(id)) }))
  return { ...reply, data }
}
