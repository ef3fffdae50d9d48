import { enterpriseLicenseOcr, identityCardOcr } from '@/core/api/lookups'
import { readIdCardNo } from '@/core/identity'
import { isOk } from '@/core/request'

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
}

export interface BusinessLicence {
  enterpriseName: string
  legalPerson: string
  regNum: string
}

/** Undefined when the picture can't be read; the user just types then. */
export async function readIdentityCard(link: string): Promise<IdentityCard | undefined> {
  const reply = await identityCardOcr({ imgUrl: link }).catch(() => undefined)
  const card = isOk(reply) ? reply?.data : undefined
  if (!card?.addr || !card.idNo || !card.name) return undefined
  const { birthday, gender, age } = readIdCardNo(card.idNo)
  return { name: card.name, code: card.idNo, addr: card.addr, birthday, sex: gender, age: Math.max(age, 1) }
}

export async function readBusinessLicence(link: string): Promise<BusinessLicence | undefined> {
  const reply = await enterpriseLicenseOcr({ imgUrl: link }).catch(() => undefined)
  const licence = isOk(reply) ? reply?.data : undefined
  return licence?.enterpriseName && licence.legalPerson && licence.regNum ? licence : undefined
}
