/*
 * Checks that a certificate keeps its number and its settled kind when the name is corrected
 * afterwards and the user confirms that the number still belongs to the person.
 */
import { expect, it } from 'vitest'
import { CertificateKind } from '@/areas/people/codes'
import { personIn } from '@/areas/people/flows/usePerson'
import { settleKind } from '@/areas/people/flows/enteredKinds'
import type { BookFields } from '../rules/fields'
import { useHolder } from './useHolder'

it('leaves a certificate its kind when a letter of the name is put right', () => {
  const { form } = useHolder(
    { typed: {} },
    () => ({ certificateType: { default: 1 } }) as BookFields,
    () => undefined as never,
  )
  form.name = '吴海燕'
  form.certificateNo = '110101199003074477'
  settleKind(form, 'certificateType')
  form.name = '吴海琦'
  const { question, answer } = personIn(form)!
  // The question shows just the last four digits; answering it with true keeps the number.
  expect(question()?.words).toEqual(['证件号码 尾号4477'])
  answer(question()!, true)
  expect(form).toMatchObject({ certificateType: CertificateKind.identityCard, certificateNo: '110101199003074477' })
})
