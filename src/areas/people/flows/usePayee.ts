import { kindOfCard, type Numbered } from '../rules/numberKinds'
import { payeePatch, type Payee, type PayeeField, type PayeeLayout } from '../rules/payee'
import { usePerson, type Held } from './usePerson'

/** A kind is a number: where nobody has told it, it is left out. */
const nobody: Payee = {
  ...{ name: '', phone: '', idType: undefined, idNo: '' },
  ...{ accountType: undefined, cardType: undefined, accountNo: '', bank: '', branch: '' },
}

/** Whoever is paid, under their record's own names: as `known`, until somebody is chosen. */
export function usePayee<Record extends object>(
  held: Held<Record>,
  { keys }: Pick<PayeeLayout, 'keys'>,
  known: () => Partial<Record> | readonly Partial<Record>[],
) {
  const { name, accountType, cardType, accountNo } = keys as { [Field in PayeeField]: keyof Record }
  const tellCard = (form: Record, record: Partial<Record>) =>
    kindOfCard(form[accountType] as number, { kind: record[cardType], number: record[accountNo] } as Numbered)
  return usePerson<Record>(held, {
    ...{ name, known },
    derived: { [cardType]: tellCard } as object,
    blank: () => payeePatch(nobody, { keys }) as never,
  })
}
