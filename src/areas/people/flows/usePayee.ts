import { payeePatch, type PayeeField, type PayeeLayout } from '../rules/payee'
import { usePerson, type Held } from './usePerson'

/**
 * Whoever is paid, under their record's own names. Somebody else who is typed over them gets neither their certificate's
 * number nor their account.
 */
export function usePayee<Record extends object>(held: Held<Record>, layout: PayeeLayout, known: () => Record) {
  const { name, phone, idType, accountType } = layout.keys as { [Field in PayeeField]: keyof Record }
  return usePerson<Record>(held, {
    known,
    identityOf: record => ({ name: record[name] as string, phone: record[phone] as string }),
    blank: () => payeePatch(Object.fromEntries(Object.keys(layout.keys).map(field => [field, ''])), layout) as never,
    stays: [name, phone, idType, accountType],
  })
}
