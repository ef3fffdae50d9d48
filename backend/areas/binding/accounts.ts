// An account brings its devices along, and takes them away again.
import { bindAccount, unbindAccount } from '@/areas/devices/api/accounts'
import { accountFields, accountName, slotValue } from '@/areas/devices/rules/accounts'
import { requireRight } from '../../checks'
import { answer, fail } from '../../context'
import { addVendorAccount, findVendorAccount } from '../devices/accounts'
import { unbindGuard } from '../entrances/actions'
import { unbindLock } from '../locks/actions'
import { unbindMeter } from '../meters/actions'
import { stockAccount } from './stock'

export const accountChangeHandlers = [
  answer(bindAccount, (form, context) => {
    const { store, me } = context
    const { tenantId } = me.enterprise
    requireRight(context, 'mk_smartDevices_account_bdzh')
    // For the city the id is what counts, so a city name without a chosen id behind it is refused
    // like an empty field.
    for (const [label, slot] of accountFields(form))
      if ((slotValue(form, slot === 'instanceCityName' ? 'instanceCityId' : slot) ?? '') === '') fail(`请输入${label}`)
    // The same name may recur with another brand or in another tenant; it is a duplicate just
    // where both agree.
    const others = store.vendorAccounts.by('tenant', tenantId).filter(({ brand }) => brand === form.brand)
    if (others.some(other => accountName(other) === accountName(form))) fail('该账号已绑定，请勿重复绑定')
    // The server's values stand after the spread, so an id, tenantId or creater sent along in the
    // form is overwritten.
    stockAccount(store, addVendorAccount(store, { ...form, id: store.newId(), tenantId, creater: me.employee.name }))
  }),
  answer(unbindAccount, ({ id }, context) => {
    const { store } = context
    requireRight(context, 'mk_smartDevices_account_jbzh')
    const account = findVendorAccount(context, id)
    // A call reads its table anew and filter makes a fresh array, so rows can be removed while a
    // loop runs over the result.
    const ofAccount = <Row extends { authAccountId?: string }>(table: { all(): Row[] }) =>
      table.all().filter(({ authAccountId }) => authAccountId === id)
    // Bound devices come first: unbinding puts them back among the unbound ones, and the last two
    // loops then clear those away too. The other way round they would outlive their account.
    for (const lock of ofAccount(store.doorLocks)) unbindLock(store, lock)
    // A sub meter may have gone with its main meter by then.
    for (const meter of ofAccount(store.meters)) if (store.meters.get(meter.id)) unbindMeter(store, meter)
    for (const guard of ofAccount(store.entranceGuards)) unbindGuard(store, guard)
    for (const lock of ofAccount(store.unboundLocks)) store.unboundLocks.remove(lock)
    for (const meter of ofAccount(store.unboundMeters)) store.unboundMeters.remove(meter)
    store.vendorAccounts.remove(account)
  }),
]
