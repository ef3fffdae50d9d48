import { CertificateKind } from '@/areas/people/codes'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { pick } from '@/core/copy'
import { parseIdCardNo } from '@/core/identity'
import type { DetailSettings, IdentitySettings } from '../rules/fields'
import { isEnterprise, newPerson, standing, type Person } from '../rules/person'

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
    told: { gender: person => holderOf(person)?.gender, birthday: person => holderOf(person)?.birthday },
    identityOf: person => ({
      ...pick(person, ['name', 'phone']),
      certificateNo: person.idNo,
      isEnterprise: isEnterprise(person),
    }),
    blank: () => newPerson(settings().identity, settings().details),
    stays: standing,
    papers: ['photos'],
    parts: ['emergencyList'],
  })
