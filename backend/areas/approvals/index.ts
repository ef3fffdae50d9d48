/*
 * Puts the approvals area together for the backend: its tables, its seed and its handlers. The
 * type declaration and the tables created below describe the same four records and have to change
 * together.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { operationHandlers } from './handlers'
import { linkHandlers, type ApprovalLink } from './links'
import { listHandlers } from './lists'
import type { ApprovalInstance, ApprovalRule, Comment } from './model'
import { seedApprovalRules } from './seed'
import { viewHandlers } from './views'

/**
 * Merges these tables into the store's own type, so that other code can use store.approvals and
 * the rest with full typing.
 */
declare module '../../store' {
  interface Records {
    approvalRules: Table<ApprovalRule, 'tenant'>
    approvals: Table<ApprovalInstance, 'tenant' | 'record'>
    approvalComments: Table<Comment, 'instance'>
    approvalLinks: Table<ApprovalLink>
  }
}

export const approvals: Area = {
  records: () => ({
    approvalRules: new Table({ tenant: rule => rule.tenantId }),
    approvals: new Table({
      tenant: ({ tenantId }) => tenantId,
      // An approval is filed under its main record and under each further one, so looking up any
      // of them finds it.
      record: ({ bizId, alsoAbout }) => [bizId, ...alsoAbout],
    }),
    approvalComments: new Table({ instance: comment => comment.instanceId }),
    approvalLinks: new Table({}),
  }),
  seed: seedApprovalRules,
  handlers: [listHandlers, operationHandlers, viewHandlers, linkHandlers],
}
