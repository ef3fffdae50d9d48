import { AuditStatus } from '@/areas/approvals/codes'
import { BillParty, FeeDirection } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import {
  countReimbursement,
  getReimbursementAuditView,
  listReimbursement,
  summariseReimbursements,
  type ClaimQuery,
  type ClaimRecord,
} from '@/areas/payments/api/claims'
import { ClaimStatus } from '@/areas/payments/codes'
import { awaitsVerdict } from '@/areas/payments/rules/claims'
import type { Mark } from '@/core/marks'
import { holds, NO_RIGHT, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { nameOfDepartment } from '../accounts/departments'
import { approvalOf, auditOf, auditStatusOf, takesPart } from '../approvals/state'
import { nameAfter } from '../bills/entering'
import { allOf, withinAmounts, withinDays } from '../bills/filters'
import { staffOf } from '../houses/staff'
import { communityOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { claimedOf, claimStatus } from './claims'
import { chosen, equal, inDepartment, mentioning } from './filters'
import type { Claim } from './model'

const decidingMarks: Mark[] = ['mk_fin_reimbursement_tybx', 'mk_fin_reimbursement_jjbx']

/** Whoever doesn't decide on claims sees only their own. */
export const isOpenTo = (context: Context, { applicantId, empId }: Claim) =>
  holds(context, decidingMarks) || [applicantId, empId].includes(context.me.employee.empId)

export function findClaim(context: Context, id: string): Claim {
  const claim = ownRecord(context, context.store.claims.get(id), '报销单不存在')
  return claim.isDeleted ? fail('报销单已删除', 404) : claim
}

export const standingOf = (store: Store, claim: Claim) => ({
  status: claimStatus(store, claim),
  auditStatus: auditStatusOf(store, claim.id),
})

function targetOf(store: Store, { party, targetId }: Claim) {
  if (party === BillParty.house) {
    const { houseId, housePid, fullAddress } = placeOf(store, targetId)
    return { houseId, housePid, fullAddress, bizId: houseId }
  }
  const project = store.houses.projects.get(targetId)
  if (!project) return {}
  const { id, name } = project
  return { projectId: id, bizId: id, projectName: name, cityName: communityOf(store, project).cityName }
}

function toClaim({ store, me }: Context, claim: Claim): ClaimRecord {
  const applicant = staffOf(store, claim.applicantId)
  return {
    ...claim.payee,
    ...targetOf(store, claim),
    ...auditOf(store, me, claim.id),
    ...standingOf(store, claim),
    id: claim.id,
    reimbursementNo: claim.number,
    bizType: claim.party,
    isDelete: flag(claim.isDeleted),
    applyDeptId: claim.deptId,
    applyDeptName: nameOfDepartment(store, claim.deptId),
    applyId: claim.applicantId,
    applyEmpName: applicant.name,
    applyPhone: applicant.phone,
    createTime: claim.createTime,
    comment: claim.comment,
    fileList: filesByIds(store, claim.fileIds),
    feeName: nameAfter(claim.lines),
    operationComment: claim.decision?.reason,
    feeInfoList: claim.lines.map(line => ({
      id: line.id,
      feeDirection: FeeDirection.receive,
      feeSubjectId: line.subjectId,
      feeSubjectName: line.subjectName,
      originalMoney: line.money,
      expendTime: line.spentOn,
      beginTime: line.begin,
      endTime: line.end,
      costDescription: line.description,
      fileList: filesByIds(store, line.fileIds),
    })),
  }
}

function select(context: Context, query: ClaimQuery): Claim[] {
  const { store, me } = context
  const subjects = query.feeSubjectIdList ?? []
  const passedAt = ({ id }: Claim) =>
    auditStatusOf(store, id) === AuditStatus.passed ? approvalOf(store, id)!.endTime : undefined
  const found = newestFirst(store.claims.by('tenant', me.enterprise.tenantId)).filter(
    allOf<Claim>(
      one => !one.isDeleted && isOpenTo(context, one),
      equal(query.id, one => one.id),
      equal(query.status, one => claimStatus(store, one)),
      equal(query.auditStatus, one => auditStatusOf(store, one.id)),
      equal(query.bizType, one => one.party),
      equal(query.searchEmpId, one => one.applicantId),
      inDepartment(store, query.searchDeptId, one => one.deptId),
      subjects.length > 0 && (one => one.lines.some(({ subjectId }) => subjects.includes(subjectId))),
      withinAmounts(query.totalMoneyRangeStart, query.totalMoneyRangeEnd, claimedOf),
      withinDays(query.applyBeginDate, query.applyEndDate, one => one.createTime),
      withinDays(query.auditPassBeginTime, query.auditPassEndTime, passedAt),
      mentioning(query.fuzzyKeyword, one => {
        const { fullAddress, projectName } = targetOf(store, one)
        return [one.number, staffOf(store, one.applicantId).name, one.payee.payerName, fullAddress, projectName]
      }),
    ),
  )
  return query.order === 'asc' ? found.reverse() : found
}

export const claimListHandlers = [
  answer(getReimbursementAuditView, ({ id }, context) => {
    const claim = ownRecord(context, context.store.claims.get(id), '报销单不存在')
    // Whoever holds this right is led here from what was paid.
    const mayRead = isOpenTo(context, claim) || holds(context, 'mk_fin_reimbursement_ck') || takesPart(context, id)
    return mayRead ? toClaim(context, claim) : fail(NO_RIGHT)
  }),

  ...withRight('mk_fin_reimbursement', [
    answer(listReimbursement, (query, context) => {
      const found = page(select(context, query), query)
      return { ...found, records: found.records.map(one => toClaim(context, one)) }
    }),

    answer(countReimbursement, (query, context) => {
      const money = (status: ClaimStatus) => sumOf(select(context, { ...query, status }), claimedOf)
      return {
        pendingMoney: money(ClaimStatus.pending),
        processingMoney: money(ClaimStatus.processing),
        completedMoney: money(ClaimStatus.completed),
        rejectMoney: money(ClaimStatus.refused),
      }
    }),

    answer(summariseReimbursements, ({ idList }, context) => {
      const open = chosen(idList, id => findClaim(context, id)).filter(
        claim => isOpenTo(context, claim) && awaitsVerdict(standingOf(context.store, claim)),
      )
      return {
        isOperate: holds(context, decidingMarks),
        idList: open.map(({ id }) => id),
        reimbursementMoney: sumOf(open, claimedOf),
      }
    }),
  ]),
]
