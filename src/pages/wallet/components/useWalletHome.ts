/*
 * Keeps the state of the wallet home screen: the loaded wallets, the ones the user wants to see
 * and what follows from both. `wanted` is filled from the query, the picker or the `showWallet`
 * event; `ids` narrows it to wallets that exist, and `inView`, `chosen` and `label` derive from
 * that. `reload` serves pulling down, showing the screen again and operations that change a
 * wallet.
 */
import { computed, ref, watch } from 'vue'
import { useRecord } from '@/components/frame/useRecord'
import { useEvent } from '@/core/events'
import { useScreen } from '@/core/navigation'
import { isOk } from '@/core/request'
import { hasMark } from '@/core/session'
import { getCertificationStatus } from '@/areas/accounts/api/enterprise'
import { CertificationStatus } from '@/areas/accounts/codes'
import { listWalletAuth } from '@/areas/wallet/api/accounts'
import { operateWallet } from '@/areas/wallet/flows/operate'
import { pickWallets } from '@/areas/wallet/flows/pick'
import { setTradePassword } from '@/areas/wallet/flows/provider'
import { reportUnsettled } from '@/areas/wallet/flows/unsettled'
import type { WalletOperation } from '@/areas/wallet/rules/operations'

async function loadWallets() {
  const { data: certification, ...checked } = await getCertificationStatus()
  if (!isOk(checked) || !certification) return checked
  // Wallets are asked for only once the enterprise is certified. Until then the good reply of the
  // first request is passed on with an empty list, so the screen gets a record rather than an
  // error.
  const { data: wallets = [], ...listed } =
    certification.status === CertificationStatus.certified ? await listWalletAuth() : { ...checked, data: [] }
  return { ...listed, data: { certification, wallets } }
}

/** The employee's wallets, and which of them are in view. */
export function useWalletHome() {
  const { query, onShow, onPullDown } = useScreen<'pages/wallet/index'>()
  // Without this mark there is no record: nothing is loaded, the lists stay empty and `reload`
  // only raises `revision`.
  const record = hasMark('mk_wallet_ck') ? useRecord(loadWallets) : undefined
  // `flat` lets the query hold one id, several or none: 'w' gives ['w'], ['a', 'b'] stays as it
  // is, and a missing one gives an empty list.
  const wanted = ref([query.acceptOkId ?? query.accountId ?? []].flat())
  /** Grows when the figures must be asked for again. */
  const revision = ref(0)

  const wallets = computed(() => record?.data?.wallets ?? [])
  /** Empty for all wallets. One that is gone drops out. */
  const ids = computed(() => wanted.value.filter(id => wallets.value.some(wallet => wallet.id === id)))
  // If all wanted wallets are gone, `ids` is empty and every wallet comes into view.
  const inView = computed(() => wallets.value.filter(({ id }) => !ids.value.length || ids.value.includes(id)))
  const chosen = computed(() => (inView.value.length === 1 ? inView.value[0] : undefined))
  // A single wallet in view shows its alias, even when nothing was picked. With two picked, the
  // label is the first one's alias followed by 等2个账户. `inView[0]` exists there because `ids` holds
  // only ids of loaded wallets.
  const label = computed(
    () => chosen.value?.alias ?? (ids.value.length ? `${inView.value[0]!.alias}等${ids.value.length}个账户` : '全部'),
  )

  async function reload() {
    revision.value++
    await record?.reload()
  }

  async function operate({ operation, title }: { operation: WalletOperation; title: string }) {
    await operateWallet(operation, title, inView.value)
    // The others either change nothing or come back from a screen, which reloads.
    if (operation === 'unbind' || operation === 'toggleStatus') await reload()
  }

  async function choose() {
    wanted.value = (await pickWallets('选择账户', wallets.value, ids.value)) ?? wanted.value
  }

  useEvent('showWallet', id => (wanted.value = id ? [id] : []))
  onPullDown(reload)
  onShow(first => {
    if (!first) void reload()
    if (record) void reportUnsettled()
  })
  // Carries out what the query asked for as soon as the wallets have arrived, since both actions
  // need them. `once` keeps later reloads from starting it again. A password can be set only when
  // exactly one wallet is in view.
  watch(
    wallets,
    () => {
      if (query.pathType && inView.value.length) void operate({ operation: 'withdraw', title: '提现' })
      else if (query.goSetPwd && chosen.value) void setTradePassword(chosen.value.id)
    },
    { once: true },
  )

  return { record, wallets, ids, inView, chosen, label, revision, choose, reload, operate }
}
