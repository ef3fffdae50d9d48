/*
 * Reads and saves page settings in the common store, under a key of the company's tenantId and the
 * page's mark; both handlers must build the same key, and values are saved as text.
 */
import { tenantPageConfigGet, tenantPageConfigSave } from '@/areas/houses/api/houses'
import { answer, type Context } from '../../context'

/** These settings hold for the whole company. */
const ours = ({ me }: Context, mark: string) => `${me.enterprise.tenantId}/${mark}`

export const pageSettingHandlers = [
  answer(tenantPageConfigGet, ({ mark }, context) => ({
    defaultValue: context.store.common.settings.get(ours(context, `page/${mark}`)) ?? '',
  })),
  answer(
    tenantPageConfigSave,
    ({ mark, defaultValue }, context) =>
      void context.store.common.settings.set(ours(context, `page/${mark}`), String(defaultValue)),
  ),
]
