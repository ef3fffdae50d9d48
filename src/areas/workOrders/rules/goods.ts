import type { WithSubject } from '@/areas/fees/api'
import type { Asset } from '@/areas/goods/api'
import { GoodsOwner } from '@/areas/goods/codes'
import type { Fen } from '@/core/money'
import type { ActualGoods, Finisher, Payee, RequestedGoods } from '../api/records'
import { GoodsChannel, Undertaker } from '../codes'
import { payeeOf } from './fees'

/** One line of what was delivered, while the completion is filled in. `price` is that of one piece when bought. */
export interface GoodsLine extends RequestedGoods, WithSubject, Payee {
  /** It was requested: its item and quantity stay. */
  isRequested: boolean
  distributionChannel: GoodsChannel
  ownerType: GoodsOwner
  totalPrice?: Fen
  /** The total was typed, and no longer follows price and quantity. */
  isChangeTotal?: boolean
  feeSubjectIdList?: string[]
  remarks?: string
  /** What was chosen in the warehouse: stocks of one owner and one price, each with the `quantity` taken. */
  deploymentData?: Asset[]
}

export const isBought = (line: Pick<GoodsLine, 'distributionChannel'>) =>
  String(line.distributionChannel) === GoodsChannel.bought

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
const worthOf = ({ unitPrice = 0, quantity }: Asset): Fen => unitPrice * quantity

/** What the line costs unless a total is typed. */
export function totalOf(line: GoodsLine): Fen | undefined {
  if (!isBought(line)) return sum((line.deploymentData ?? []).map(worthOf))
  return line.price === undefined ? undefined : line.price * (line.quantity ?? 0)
}

export function newGoodsLine(fromWarehouse: boolean, requested?: RequestedGoods): GoodsLine {
  const line: GoodsLine = {
    quantity: 1,
    ...requested,
    price: requested?.price ?? undefined,
    isRequested: !!requested,
    distributionChannel: fromWarehouse ? GoodsChannel.warehouse : GoodsChannel.bought,
    ownerType: GoodsOwner.company,
  }
  return { ...line, totalPrice: totalOf(line) }
}

function groupsBy<Row>(rows: readonly Row[], keyOf: (row: Row) => string): Row[][] {
  return [...new Set(rows.map(keyOf))].map(key => rows.filter(row => keyOf(row) === key))
}

/** The same pieces at the same prices, in whatever order they were ticked. */
export function isSameStock(taken: readonly Asset[], before: readonly Asset[] = []): boolean {
  const gist = (stocks: readonly Asset[]) =>
    stocks.map(({ id, quantity, unitPrice }) => [id, quantity, unitPrice].join())
  return gist(taken).sort().join(';') === gist(before).sort().join(';')
}

/** The line as it stands once these stocks are chosen: one line for each owner and price among them, which share its quantity. */
export const deployedLines = (line: GoodsLine, taken: readonly Asset[]): GoodsLine[] =>
  groupsBy(taken, ({ ownerType, unitPrice }) => `${ownerType}_${unitPrice}`).map((group, _index, { length }) => ({
    ...line,
    quantity: length > 1 ? sum(group.map(({ quantity }) => quantity)) : line.quantity,
    deploymentData: group,
    ownerType: group[0]!.ownerType,
    totalPrice: sum(group.map(worthOf)),
    isChangeTotal: false,
  }))

/** What keeps line `number` (from 1) from being saved, and the field that shows it. */
export function goodsProblem(line: GoodsLine, number: number): { field: keyof GoodsLine; message: string } | undefined {
  if (!line.goodsId) return { field: 'goodsSubId', message: `请选择第${number}个物品` }
  if (!line.quantity) return { field: 'quantity', message: `请输入第${number}个数量` }
  if (isBought(line) && line.price === undefined) return { field: 'price', message: `请输入第${number}个物品单价` }
  if (line.totalPrice && !line.feeSubjectId) return { field: 'feeSubjectId', message: `请选择第${number}个费用科目` }
}

/** The total by the stocks' pieces; the last takes what rounding leaves, so that the shares add up. */
function sharesOf(total: Fen, taken: readonly Asset[]): Fen[] {
  const pieces = sum(taken.map(({ quantity }) => quantity))
  const shares = taken.slice(0, -1).map(({ quantity }) => Math.floor((total * quantity) / pieces))
  return [...shares, total - sum(shares)]
}

/** What the request says of a line: one entry for bought goods, else one for each stock. */
export function actualGoodsOf(line: GoodsLine, houseId: string, finisher: Finisher): ActualGoods[] {
  const { goodsType, goodsSubType, goodsId, goodsName, goodsSubId, goodsSubName, quantity, price } = line
  const { feeSubjectId, feeSubjectName, feeSubjectIdList = [], distributionChannel, ownerType } = line
  const { promotionDesc = '', remarks = '', totalPrice = 0, deploymentData = [] } = line
  const isOwn = ownerType === GoodsOwner.company
  const entry: ActualGoods = {
    ...{ houseId, goodsType, goodsSubType, goodsId, goodsName, goodsSubId, goodsSubName, quantity, price, totalPrice },
    ...{ promotionDesc, distributionChannel, feeSubjectId, feeSubjectName, feeSubjectIdList, ownerType, remarks },
    distributionGoodsId: line.id,
    undertaker: isOwn ? Undertaker.company : Undertaker.owner,
    ...(isOwn && payeeOf(line, finisher)),
  }
  if (isBought(line)) return [entry]
  const shares = sharesOf(totalPrice, deploymentData)
  return deploymentData.map((asset, index) => ({
    ...entry,
    goodsId: asset.goodsTypeId,
    goodsName: asset.goodsTypeName,
    goodsSubId: asset.goodsId,
    goodsSubName: asset.goodsName,
    quantity: asset.quantity,
    price: asset.unitPrice,
    totalPrice: shares[index]!,
    serialNumber: asset.serialNumber,
    assetsId: asset.id,
  }))
}

/** "家具/床垫" */
export const goodsText = ({ goodsName, goodsSubName }: RequestedGoods) =>
  [goodsName, goodsSubName].filter(Boolean).join('/')
