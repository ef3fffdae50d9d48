// Payments whose outcome the user hasn't been told. The notes outlive a reload and the end of a session.
import { notice } from '@/components/overlay/dialogs'
import { inBackground } from '@/core/background'
import { deviceStorage, storage } from '@/core/storage'
import { getTransactionStatus } from '../api/transactions'
import { TransactionStatus } from '../codes'

/** What was to be paid, by the id under which its status is asked for. */
type Notes = Record<string, string>

const keyOfUser = () => `unsettledPayments.${storage.get<string>('empAccountId')}`
const read = () => deviceStorage.get<Notes>(keyOfUser()) ?? {}

export const noteUnsettled = (id: string, label: string) => deviceStorage.set(keyOfUser(), { ...read(), [id]: label })

export function forgetUnsettled(id: string): void {
  const rest = Object.entries(read()).filter(([other]) => other !== id)
  deviceStorage.set(keyOfUser(), rest.length ? Object.fromEntries(rest) : undefined)
}

export async function askStatus(id: string): Promise<TransactionStatus | undefined> {
  return (await inBackground(getTransactionStatus({ id }, { silent: true })))?.data
}

const outcomes: Partial<Record<TransactionStatus, string>> = {
  [TransactionStatus.succeeded]: '已成功，请勿重复提交。',
  [TransactionStatus.running]: '尚未完成。再次发起前，请先在交易流水中核对。',
}

/** Tells how they ended. For the screens from which a payment would be made again. */
export async function reportUnsettled(): Promise<void> {
  for (const [id, label] of Object.entries(read())) {
    const status = await askStatus(id)
    if (!status || !(id in read())) continue
    forgetUnsettled(id)
    await notice({ title: '上一笔交易的结果', tips: `${label}${outcomes[status] ?? '未成功，资金未转出。'}` })
  }
}
