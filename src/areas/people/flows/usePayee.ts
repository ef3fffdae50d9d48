import { kindOfCard, type Numbered } from '../rules/numberKinds'
import type { Identity } from '../rules/identity'
import { payeePatch, type Payee, type PayeeField, type PayeeLayout } from '../rules/payee'
import { usePerson, type Held } from './usePerson'

/** A kind is a number: where nobody has told it, it is left out. */
const nobody: Payee = {
  ...{ name: '', phone: '', idType: undefined, idNo: '' },
  ...{ accountType: undefined, cardType: undefined, accountNo: '', bank: '', branch: '' },
}

/**
 * Whoever is paid, under their record's own names: as `known`, until somebody is chosen. Nobody else who is typed over them
 * gets their certificate's number or their account.
 */
export function usePayee<Record extends object>(
  held: Held<Record>,
  { keys }: Pick<PayeeLayout, 'keys'>,
  known: () => Partial<Record> | readonly Partial<Record>[],
) {
  const { name, phone, idType, idNo, accountType, cardType, accountNo } = keys as {
    [Field in PayeeField]: keyof Record
  }
  const tellCard = (form: Record, record: Partial<Record>) =>
    kindOfCard(form[accountType] as number, { kind: record[cardType], number: record[accountNo] } as Numbered)
  return usePerson<Record>(held, {
    known,
    told: { [cardType]: tellCard } as object,
    identityOf: (record): Identity => ({
      ...{ name: record[name] as string, phone: record[phone] as string, certificateNo: record[idNo] as string },
    }),
    number: idNo,
    blank: () => payeePatch(nobody, { keys }) as never,
    stays: [name, phone, idType, idNo, accountType],
    kinds: [idType, accountType],
  })
}
