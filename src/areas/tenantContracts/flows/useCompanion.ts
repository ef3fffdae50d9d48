import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { noDetails } from '@/areas/people/rules/details'
import { otherFiles, photoFiles, photoSchemes, photosFromFiles, type IdentityPhotos } from '@/areas/people/rules/photos'
import { copyOf, filledOf, pick } from '@/core/copy'
import type { Companion } from '../api/record'

/** While a form holds them, their papers lie in slots, and `fileDTOList` has those of other kinds. */
export type CompanionForm = Companion & { photos: IdentityPhotos }

/** Every field is named, so that the keys list them all. */
const nobody = (): Record<keyof CompanionForm, unknown> => ({
  ...noDetails(),
  ...{ id: undefined, name: '', gender: undefined, phone: '', certificationType: undefined, certificateNo: undefined },
  ...{ customerResource: undefined, customerResourceName: undefined, customerLableList: undefined },
  ...{ professionName: undefined, interestIdList: undefined, beginTime: undefined, endTime: undefined },
  ...{ checkInStatus: undefined, submitPhoto: undefined, fileIds: undefined, rmPicVideoIdList: undefined },
  ...{ photos: {}, fileDTOList: [] },
})

const fromCompanion = (person: Companion): CompanionForm => ({
  ...person,
  photos: photosFromFiles(person.fileDTOList, photoSchemes.person),
  fileDTOList: otherFiles(person.fileDTOList, photoSchemes.person),
})

export function toCompanion(form: CompanionForm): Companion {
  const { photos, fileDTOList = [], ...person } = copyOf(form)
  return { ...person, fileDTOList: [...photoFiles(photos, photoSchemes.person), ...fileDTOList] }
}

/** A co-resident or manager of a contract. `known`: who they are on record, or else a `newcomer`. */
export function useCompanion(held: Held<CompanionForm>, newcomer: Companion, known = newcomer) {
  const record = fromCompanion(known)
  return usePerson<CompanionForm>(held, {
    known: () => record,
    name: 'name',
    // What the record doesn't tell stays out.
    blank: () =>
      ({
        ...nobody(),
        ...pick(newcomer, Object.keys(filledOf(known)) as (keyof Companion)[]),
      }) as Required<CompanionForm>,
    ofForm: [
      ...(['id', 'customerResource', 'customerResourceName', 'beginTime', 'endTime', 'checkInStatus'] as const),
      // What only the gateway knows is no detail that anybody could be asked about.
      ...(Object.keys(known) as (keyof Companion)[]).filter(field => !(field in nobody())),
    ],
    photos: ['photos'],
  })
}
