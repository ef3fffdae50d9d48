import { CertificateKind } from '@/areas/people/codes'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { parseIdCardNo } from '@/core/identity'
import type { DetailSettings, IdentitySettings } from '../rules/fields'
import { newPerson, ofStay, type Person } from '../rules/person'

const holderOf = ({ idNo, idType }: Person) =>
  Number(idType) === CertificateKind.identityCard ? parseIdCardNo(idNo) : undefined

/** Somebody who moves in, in any form. `known`: who they are, until somebody else is chosen. */
export const useOccupant = (
  held: Held<Person>,
  settings: () => { identity: IdentitySettings; details: DetailSettings },
  known?: () => Partial<Person>,
) =>
  usePerson(held, {
    known,
    derived: { gender: person => holderOf(person)?.gender, birthday: person => holderOf(person)?.birthday },
    name: 'name',
    blank: () => newPerson(settings().identity, settings().details),
    ofForm: ofStay,
    photos: ['photos'],
  })
