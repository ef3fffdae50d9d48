import { computed, type Ref } from 'vue'

type Refs<Person> = { [Field in keyof Person]: Ref<Person[Field]> }

/** The details of a person, to stand in a record that holds more than them. `toRefs` takes no form that works values out. */
export function refsOf<Person extends object>(person: () => Person): Refs<Person> {
  const refOf = (field: keyof Person) =>
    computed({ get: () => person()[field], set: value => void (person()[field] = value) })
  return Object.fromEntries(
    Object.keys(person()).map(field => [field, refOf(field as keyof Person)]),
  ) as unknown as Refs<Person>
}
