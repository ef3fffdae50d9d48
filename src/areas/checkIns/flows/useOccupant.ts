import { CertificateKind, type CustomerType } from '@/areas/people/codes'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { parseIdCardNo } from '@/core/identity'
import type { DetailSettings, IdentitySettings } from '../rules/fields'
import { isEnterprise, newPerson, ofStay, type Person } from '../rules/person'

const holderOf = ({ idNo, idType }: Person) =>
  Number(idType) === CertificateKind.identityCard ? parseIdCardNo(idNo) : undefined

/** Somebody who moves in, in any form. `known`: who they are, until somebody else is chosen. */
export const useOccupant = (
  held: Held<Person>,
  settings: () => { identity: IdentitySettings; details: DetailSettings },
  known?: () => Partial<Person>,
  customerType?: CustomerType,
) =>
  usePerson(held, {
    known,
    derived: { gender: person => holderOf(person)?.gender, birthday: person => holderOf(person)?.birthday },
    name: 'name',
    // An enterprise is called through whoever acts for it.
    namedBy: isEnterprise({ customerType }) ? { phone: 'managerName' } : {},
    blank: () => newPerson(settings().identity, settings().details),
    ofForm: ofStay,
    photos: ['photos'],
  })
