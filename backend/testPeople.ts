import { personIn } from '@/areas/people/flows/usePerson'
import { pick } from '@/core/copy'

/** Somebody on record, and whoever is typed over them. */
export const known = {
  ...{ name: '沈佳宜', phone: '13612345678', certificateNo: '110101198801014474' },
  ...{ paymentNo: '6222021202007741265', address: '文三路1号' },
}
export const other = { name: '李志强', phone: '13687654321', certificateNo: '110101199003074477' }

/** For every form about a person: changes of who they are, and who goes out once `sayOther` has answered. */
export const changes = ([[], ['name'], ['phone', 'certificateNo'], ['name', 'phone', 'certificateNo']] as const).map(
  fields => {
    const typed = pick<Partial<typeof other>, keyof typeof other>(other, fields)
    const isSame = !typed.name
    const { name, phone, certificateNo } = { ...(isSame ? known : { phone: '', certificateNo: '' }), ...typed }
    return { typed, isSame, sent: { name, phone, certificateNo } }
  },
)

/** Answers that somebody else stands there by now, and goes on with the save. */
export function sayOther(person: object): true {
  const { question, answer } = personIn(person)!
  for (let asked = question(); asked; asked = question()) answer(asked, false)
  return true
}
