import { open } from '@/core/navigation'
import { isOk, okReply, type CallOptions, type Envelope } from '@/core/request'
import {
  getCheckInDelivery,
  getContractDelivery,
  viewOwnerPropertyDelivery,
  type DeliveryQuery,
  type GoodsLine,
  type MeterLine,
  type PropertyDelivery,
} from '../api'
import type { HandoverScene } from '../codes'
import { toRecord } from '../rules/record'
import { withUsualGoods } from '../rules/usualGoods'
import type { EditorOptions, HolderKind } from '../screens'

export const deliveryOf = {
  checkIn: getCheckInDelivery,
  tenantContract: getContractDelivery,
  ownerContract: viewOwnerPropertyDelivery,
} satisfies Record<HolderKind, unknown>

/** For a form that sends a handover with its own save. */
export async function requestHandover(
  holder: HolderKind,
  query: DeliveryQuery,
  options?: CallOptions,
): Promise<Envelope<PropertyDelivery>> {
  const { data, ...reply } = await deliveryOf[holder](query, options)
  if (!isOk(reply)) return reply
  const record = toRecord(data)
  return { ...reply, data: holder === 'ownerContract' ? withUsualGoods(record) : record }
}

/** Undefined when it didn't come, which the user has been told. */
export const loadHandover = async (holder: HolderKind, query: DeliveryQuery) =>
  (await okReply(requestHandover(holder, query)))?.data

const editors = {
  checkIn: 'pages/checkin/property-delivery',
  contract: 'pages/contract/tenant/property-delivery',
  quit: 'pages/contractSubcontract/tenant/property-edit-rent',
} as const

/** Answers the edited copy of a form's handover; undefined when the user went back. */
export const editHandover = (form: keyof typeof editors, record: PropertyDelivery, options: EditorOptions) =>
  open(editors[form], {}, { requiresReadings: form === 'contract', ...options, record })

/** Edits the handover of a record that exists. `house` chooses one in a contract over several. */
export function editSavedHandover(
  holder: HolderKind,
  bizId: string,
  sceneType: HandoverScene,
  house?: { houseId?: string; fullAddress?: string },
) {
  if (holder === 'checkIn') return open('pages/checkin/property-edit', { bizId, sceneType })
  const contractType = holder === 'ownerContract' ? 'owner' : undefined
  const { houseId: deliveryId, fullAddress } = house ?? {}
  return open('pages/contractSubcontract/tenant/property-edit', {
    ...{ bizId, sceneType, contractType, deliveryId },
    fullAddress: deliveryId && fullAddress,
  })
}

export const showLine = (place: string, line: GoodsLine | MeterLine) =>
  open(
    'pages/checkin/pic-detail',
    { title: `${place} · ${line.name}`, accountNumbers: 'accountNumber' in line ? 'huhao' : undefined },
    line,
  )
