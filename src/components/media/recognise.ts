/*
 * Turns photos of identity cards, business licences and bank cards into form values. Each reader
 * sends the photo's link to its recognition request and gives undefined unless all the texts it
 * needs came back, so callers never get a half-filled card.
 */
import { bankInfoOcr, enterpriseLicenseOcr, identityCardOcr } from '@/core/api/lookups'
import { readIdCardNo } from '@/core/identity'
import { okReply } from '@/core/request'
import type { FileRecord } from '@/core/api/files'

/** What a picture of an identity card tells. */
export interface IdentityCard {
  name: string
  /** The identity number. */
  code: string
  addr: string
  birthday: string
  /** 1 male, 2 female. */
  sex: 1 | 2
  age: number
  /** The photo. */
  imageUrl: FileRecord
}

export interface BusinessLicence {
  enterpriseName: string
  legalPerson: string
  regNum: string
  imageUrl: FileRecord
}

export interface BankCard {
  cardNum: string
  bankName: string
}

/**
 * The signed link goes first; the plain one serves where that is missing or empty.
 */
const linkOf = ({ presignedOrigin, origin }: FileRecord) => ({ imgUrl: presignedOrigin || origin })

/** Undefined when the picture can't be read; the user just types then. */
export async function readIdentityCard(imageUrl: FileRecord): Promise<IdentityCard | undefined> {
  const card = (await okReply(identityCardOcr(linkOf(imageUrl))))?.data
  if (!card?.addr || !card.idNo || !card.name) return undefined
  // Birthday, sex and age are worked out from the number, not taken from the reply.
  const { birthday, gender, age } = readIdCardNo(card.idNo)
  // A child under one year counts as 1.
  return { name: card.name, code: card.idNo, addr: card.addr, birthday, sex: gender, age: Math.max(age, 1), imageUrl }
}

export async function readBusinessLicence(imageUrl: FileRecord): Promise<BusinessLicence | undefined> {
  const licence = (await okReply(enterpriseLicenseOcr(linkOf(imageUrl))))?.data
  // The photo comes after the spread, so no field of the reply can replace it.
  return licence?.enterpriseName && licence.legalPerson && licence.regNum ? { ...licence, imageUrl } : undefined
}

export async function readBankCard(file: FileRecord): Promise<BankCard | undefined> {
  const card = (await okReply(bankInfoOcr(linkOf(file))))?.data
  // Spaces are taken out of the number: "6222 0000" becomes "62220000".
  return card?.cardNum && card.bankName
    ? { cardNum: card.cardNum.replace(/\s/g, ''), bankName: card.bankName }
    : undefined
}
