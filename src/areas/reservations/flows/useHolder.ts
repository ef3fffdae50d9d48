/*
 * Sets up `usePerson` for the holder of a reservation: which values start blank, which follow from
 * others and which can't be changed. The department's fields come through a function and are read
 * anew at each use, so the rules follow a change of department.
 */
import { CertificateKind, Sex } from '@/areas/people/codes'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { kindOfNumber } from '@/areas/people/rules/numberKinds'
import { isPrescribed, presetCode } from '@/core/fieldConfig'
import { parseIdCardNo } from '@/core/identity'
import type { BookFields } from '../rules/fields'
import type { Holder } from '../rules/form'

/** Whoever reserves a house. `known`: the holder of a refused reservation. */
export const useHolder = (held: Held<Holder>, fields: () => BookFields, known: () => Holder | undefined) =>
  usePerson<Holder>(held, {
    known,
    derived: {
      // Other kinds of certificate give no gender.
      gender: ({ certificateType, certificateNo }) =>
        certificateType === CertificateKind.identityCard ? parseIdCardNo(certificateNo)?.gender : undefined,
      // Both numbers are paired with the same `kind`, so only the number differs between the two
      // sides.
      certificateType({ certificateNo: number }, { certificateType: kind, certificateNo }) {
        return kindOfNumber(fields().certificateType, { kind, number }, { kind, number: certificateNo })
      },
    },
    name: 'name',
    // Built anew on each call, so that no two holders share a `photos` object.
    blank: () => ({
      ...{ name: '', phone: '', certificateType: undefined, certificateNo: '', domicileAddress: '', photos: {} },
      gender: presetCode(fields().gender) ?? Sex.male,
      ...{ isHaveHouse: undefined, talentCategory: undefined, talentEducationId: undefined },
      ...{ politicalOutlook: undefined, subsidyPrice: undefined },
    }),
    photos: ['photos'],
    isFixed: field => field === 'certificateType' && isPrescribed(fields().certificateType),
  })
