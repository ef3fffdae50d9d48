import { post } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { FileRecord } from '@/core/api/files'
import type { Audit } from '@/areas/approvals/api'
import type { HouseOrRoom } from '@/areas/houses/api/records'
import type { BookStatus } from './codes'

export interface BookEntry extends Audit {
  id: string
  houseId: string
  housePid: string
  fullAddress: string
  roomName: string
  gender: number
  name: string
  phone: string
  certificateType: number
  certificateNo: string
  bookStatus: BookStatus
  bookStatusName: string
  signDate: number
  money: Fen
  createTime: number
  picList: FileRecord[]
}

export const houseBookList = post<HouseOrRoom, BookEntry[]>('/app2b/house/house_book_list')
/** Those that still hold the house. */
export const listHouseReservations = post<{ houseId: string }, BookEntry[]>('/app2b/house/list_open_book')
