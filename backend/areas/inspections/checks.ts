import { fail, type Context } from '../../context'
import { colleagues } from '../accounts/departments'

export const findInspector = ({ store, me }: Context, id: string, message: string): string =>
  colleagues(store, me.enterprise.tenantId).find(({ empId }) => empId === id)?.empId ?? fail(message)

/** Only files that exist, and are not another company's, count as evidence. */
export const ownFileIds = ({ store, me }: Context, files: readonly { id: string }[] = []): string[] =>
  files
    .map(({ id }) => id)
    .filter(id => [me.enterprise.tenantId, ''].some(owner => store.common.files.get(id)?.tenantId === owner))
