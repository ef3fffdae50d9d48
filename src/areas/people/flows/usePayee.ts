import { reactive } from 'vue'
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
  known: () => Partial<Record>,
) {
  const { name, phone, idType, idNo, accountType, cardType, accountNo } = keys as {
    [Field in PayeeField]: keyof Record
  }
  const state = reactive(held) as Held<Record>
  const tellCard = (form: Record, record: Partial<Record>) =>
    kindOfCard(form[accountType] as number, { kind: record[cardType], number: record[accountNo] } as Numbered)
  const { form } = usePerson<Record>(held, {
    known,
    told: { [cardType]: tellCard } as object,
    identityOf: (record): Identity => ({
      ...{ name: record[name] as string, phone: record[phone] as string },
      // Their own number goes with them: only a typed one tells who stands there.
      certificateNo: record === form && !(idNo in state.typed) ? undefined : (record[idNo] as string),
    }),
    blank: () => payeePatch(nobody, { keys }) as never,
    stays: [name, phone, idType, accountType],
    kinds: [idType, accountType],
  })

  return {
    form,
    /** Somebody else is paid, on the account that came with them. */
    choose(record: Partial<Record>) {
      for (const field of Object.keys(state.typed) as (keyof Record)[]) delete state.typed[field]
      state.record = record
    },
  }
}
