import { parseDate } from '@/core/date'
import type { Page, PageQuery } from '@/core/endpoint'
import { parseJsonSafe } from '@/core/text'
import type { ConsultConversation, ConsultMessage } from '../api'

export const CONSULT_PAGE = 20

/** The reply of the conversation list. Not every service counts its pages. */
export function toConversationPage(
  { records = [], total = 0, pages }: Partial<Page<ConsultConversation>> = {},
  { current = 1, size = CONSULT_PAGE }: PageQuery,
): Page<ConsultConversation> {
  const rows = records.filter(({ id }) => id)
  return { records: latestFirst(rows), total, pages: pages || Math.ceil(total / size) || current }
}

const timeOf = ({ updateTime, sendTimeFormat }: ConsultConversation): number =>
  updateTime || (parseDate(sendTimeFormat)?.getTime() ?? 0)

const latestFirst = (rows: readonly ConsultConversation[]) => rows.toSorted((one, other) => timeOf(other) - timeOf(one))

/** The rows with news laid over them: each conversation once, the latest first. Where no times tell, news come first. */
export const withNews = (rows: readonly ConsultConversation[], news: readonly ConsultConversation[]) =>
  latestFirst([...news, ...rows].filter(({ id }, index, all) => all.findIndex(row => row.id === id) === index))

export interface HouseCard {
  title: string
  meta: string
  price: string
  priceUnit: string
  image: string
  houseId: string
}

export interface HousekeeperCard {
  name: string
  wechat: string
  isWechat: boolean
  contactDisplay: string
  avatar: string
  avatarText: string
}

export interface ChatMessage {
  id?: string
  createTime?: number
  from: 'me' | 'receiver'
  timeLabel: string
  text: string
  card?: HouseCard
  housekeeperCard?: HousekeeperCard
}

type Fields = Record<string, unknown>
const WECHAT_CONTACT = 2
const OTHER_SIDE_ONLY = 1
const FROM_STAFF = 1

/** The first of these fields that holds something; 0 is something. */
const first = (fields: Fields, ...names: string[]): string =>
  names.map(name => String(fields[name] ?? '').trim()).find(Boolean) ?? ''

export function toHouseCard(fields: Fields): HouseCard {
  const area = first(fields, 'houseArea')
  const [room, livingRoom] = [first(fields, 'room'), first(fields, 'livingRoom')]
  const facts = [
    area && `${area}m²`,
    (room || livingRoom) && `${room || 0}室${livingRoom || 0}厅`,
    first(fields, 'orientationName', 'orientationDesc'),
  ]
  const priceUnit = first(fields, 'rentalPriceUnit', 'priceUnit') || '元/月'
  const price = first(fields, 'actualPrice', 'rentalPrice', 'rentalPriceText', 'priceText', 'price')
  return {
    title: first(fields, 'roomTypeTitle', 'title', 'roomTypeName', 'fullAddress') || '房源信息',
    meta: facts.filter(Boolean).join(' | ') || first(fields, 'fullAddress', 'summary'),
    price: price.replace(priceUnit, '').trim(),
    priceUnit,
    image: first(fields, 'coverPicture', 'pic', 'image', 'coverUrl'),
    houseId: first(fields, 'houseId'),
  }
}

function toHousekeeperCard(fields: Fields): HousekeeperCard | undefined {
  const name = first(fields, 'name', 'housekeeperName', 'nickName')
  const phone = first(fields, 'phone', 'mobile', 'tel')
  const wechat = first(fields, 'wechat', 'wechatId', 'weChat')
  const avatar = first(fields, 'avatar', 'headPortraitUrl', 'avatarUrl').replace(/^\/\//, 'https://')
  if (!name && !phone && !wechat && !avatar) return undefined
  const isWechat = Number(fields.contactType) === WECHAT_CONTACT && wechat !== ''
  return {
    name: name || '管家',
    wechat,
    isWechat,
    contactDisplay: isWechat ? wechat : phone || '暂无手机号',
    avatar,
    avatarText: (name || wechat || phone).slice(0, 1).toUpperCase(),
  }
}

/** What a message shows. A text stays a text, however much it looks like a card. */
function bodyOf({ content, contentType = 'TEXT' }: ConsultMessage): Partial<ChatMessage> | undefined {
  if (contentType === 'TEXT') return content?.trim() ? { text: content } : undefined
  const fields = parseJsonSafe<unknown>(content, undefined)
  if (!fields || typeof fields !== 'object') return content ? { text: '[暂不支持的消息]' } : undefined
  const isOfHousekeeper = contentType.includes('HOUSEKEEPER') || 'contactType' in fields
  if (!isOfHousekeeper) return { card: toHouseCard(fields as Fields) }
  const housekeeperCard = toHousekeeperCard(fields as Fields)
  return housekeeperCard && { housekeeperCard }
}

/** The messages that the staff are to see, oldest first. */
export const toChatMessages = (received: readonly ConsultMessage[]): ChatMessage[] =>
  received
    .toSorted((one, other) => (one.createTime ?? 0) - (other.createTime ?? 0))
    .flatMap(message => {
      const { id, createTime, direction, isShowTime, sendTimeFormat = '', visiblePlatform } = message
      const body = Number(visiblePlatform) === OTHER_SIDE_ONLY ? undefined : bodyOf(message)
      const from = Number(direction) === FROM_STAFF ? 'me' : 'receiver'
      return body ? [{ id, createTime, from, timeLabel: isShowTime ? sendTimeFormat : '', text: '', ...body }] : []
    })

/**
 * The held messages with further ones, each once and in the order of the back end's clock. One that was sent from here and
 * got no time stays behind what was there before it, unless the back end's own copy takes its place.
 */
export function joinMessages(held: readonly ChatMessage[], more: readonly ChatMessage[]): ChatMessage[] {
  const all = [...held]
  for (const message of more) {
    if (message.id && all.some(({ id }) => id === message.id)) continue
    const isCopy = ({ id, createTime, from, text }: ChatMessage) =>
      !id && !createTime && from === message.from && text === message.text
    const sent = message.createTime ? all.findIndex(isCopy) : -1
    if (sent >= 0) all[sent] = message
    else all.push(message)
  }
  let latest = 0
  const timed = all.map(message => ({ message, time: (latest = message.createTime || latest) }))
  return timed.sort((one, other) => one.time - other.time).map(({ message }) => message)
}

/** Where the copy menu stands for a press: above the finger, and inside the screen. */
export const copyMenuPlace = (x: number, y: number, width: number) => ({
  left: Math.min(Math.max(x, 38), width - 38),
  top: Math.max(y - 52, 8),
})
