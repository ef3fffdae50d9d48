/*
 * Stores a selection of houses under a new id and lets it be edited later. Adding and editing put
 * the form through the same check: the contact must be a colleague within the tenant, and the
 * scope must yield at least one room. A form that fails either test is refused before a share is
 * stored or changed.
 */
import { ShareScope } from '@/areas/maps/codes'
import { addShareRecord, editShareRecord, type ShareSettings } from '@/areas/marketing/api/promotion'
import type { Area } from '../../area'
import { answer, fail, ownRecord, type Context } from '../../context'
import { Table } from '../../table'
import { colleagues } from '../accounts/departments'
import { findRoom, lettableRooms, partnerRooms } from '../houses/rooms'
import { isOccupied, statusOf } from '../houses/state'

/** Houses that staff have shown to tenants or agents behind one link. */
interface Share extends ShareSettings {
  id: string
  tenantId: string
}

declare module '../../store' {
  interface Records {
    shares: Table<Share>
  }
}

/**
 * Chosen rooms keep the order of their ids and stay in even when occupied; the other scopes leave
 * occupied rooms out.
 */
function sharedRooms(context: Context, { visibleScope, selectHouseIdList }: ShareSettings) {
  const { store, me } = context
  if (visibleScope === ShareScope.chosen)
    return selectHouseIdList.map(id => partnerRooms(context).find(room => room.id === id) ?? findRoom(context, id))
  // Any scope but `all` narrows this to rooms whose home the asking employee maintains.
  return lettableRooms(context)
    .filter(({ home }) => visibleScope === ShareScope.all || home.maintainerId === me.employee.empId)
    .filter(room => !isOccupied(statusOf(store, room)))
}

function readShare(context: Context, form: ShareSettings, id: string): Share {
  const { tenantId } = context.me.enterprise
  const { title, visibleScope, shareTarget, empId, selectHouseIdList = [] } = form
  const share = { id, tenantId, title, visibleScope, shareTarget, empId, selectHouseIdList }
  if (!colleagues(context.store, tenantId).some(employee => employee.empId === empId)) fail('请选择联系人')
  return sharedRooms(context, share).length ? share : fail('当前可见范围没有房源信息')
}

export const sharing: Area = {
  records: () => ({ shares: new Table({}) }),
  handlers: [
    [
      answer(
        addShareRecord,
        (form, context) => context.store.shares.add(readShare(context, form, context.store.newId())).id,
      ),
      answer(editShareRecord, (form, context) => {
        const share = ownRecord(context, context.store.shares.get(form.id), '分享不存在')
        // `readShare` runs before the assignment, so a refused edit leaves the share as it was.
        Object.assign(share, readShare(context, form, share.id))
      }),
    ],
  ],
}
