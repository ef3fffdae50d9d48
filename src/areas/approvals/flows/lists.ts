import { placeOfApproval } from '@/areas/messages/flows/places'
import { usePagedList, type ListFilters } from '@/components/list/usePagedList'
import type { PageQuery } from '@/core/endpoint'
import { openPlace } from '@/core/navigation'
import {
  auditInstanceAppView,
  listCcMeInstance,
  listMySubmitInstance,
  listMyTask,
  type ApprovalListQuery,
  type ApprovalRow,
} from '../api'
import { ApprovalList } from '../codes'

export const NO_MORE_APPROVALS = '没有更多审批信息啦'

/** The list that an address names; the first one, unless it names another. */
export const listTypeOf = (text: string | undefined): ApprovalList =>
  Object.values(ApprovalList).find(type => type === Number(text)) ?? ApprovalList.toDecide

function ask(listType: ApprovalList, query: ApprovalListQuery) {
  if (listType === ApprovalList.submitted) return listMySubmitInstance(query)
  return listType === ApprovalList.copied ? listCcMeInstance(query) : listMyTask({ ...query, listType })
}

/** One of the centre's four lists, for the centre and for its search. */
export function useApprovalList(listType: () => ApprovalList, criteria: ListFilters) {
  const list = usePagedList<ApprovalRow>({
    fetch: ({ auditInstanceId, ...page }: PageQuery & { auditInstanceId?: string }) =>
      ask(listType(), { fuzzyQueryType: 0, ...criteria.query, ...page, id: auditInstanceId }),
    restartOn: {
      get query() {
        return [listType(), criteria.query]
      },
      get isReady() {
        return criteria.isReady
      },
    },
    idField: 'auditInstanceId',
  })

  /** Opens the detail of the row's scene, and brings the row up to date afterwards. */
  async function openRow({ bizId, bizScene, auditInstanceId, title }: ApprovalRow): Promise<void> {
    const place = placeOfApproval({ id: bizId, scene: bizScene, auditInstanceId, title }, listType())
    if (!place) return
    // A work order's detail asks for the order alone, and the copy would never count as read.
    if (listType() === ApprovalList.copied && !place.query.auditInstanceId)
      auditInstanceAppView({ auditInstanceId, isCcInstanceView: 1 }, { silent: true }).catch(() => {})
    await openPlace(place)
    await list.refreshRow(auditInstanceId)
  }

  return { list, openRow }
}
