/*
 * Holds the deposit rules of tenants' contracts, owners' contracts and reservations to the same
 * results. A deposit that equals its months of rent follows a corrected rent, while one that was
 * agreed at another sum stays. The second table checks the same distinction for the discount of a
 * reservation. Amounts are in fen.
 */
import { expect, it } from 'vitest'
import { blankForm } from '@/areas/ownerContracts/rules/form'
import { proposedDeposit } from '@/areas/ownerContracts/rules/proposals'
import { proposedDeposit as depositReserved } from '@/areas/reservations/rules/form'
import { emptyForm } from './convert'
import { rentOf, reservedTerms } from './rentChoice'

// A month's rent of 3,100.50 is corrected to 3,200.
it.each([
  ['was agreed by itself', 1, 400_000, 400_000],
  ['is two rents', 2, 620_100, 640_000],
  ['is none', 1, 0, 0],
])('keeps a stored deposit that %s', (_, depositMonth, deposit, expected) => {
  // Two rents of 310,050 make 620,100, so that deposit becomes 2 × 320,000 = 640,000. The 400,000
  // isn't one rent of 310,050 and stays, as does 0.
  const terms = { price: 310_050, depositMonth, periodMonth: 3, deposit }
  const corrected = { depositMonth, periodMonth: 3, price: 320_000 }
  const stored = { ...emptyForm(''), ...terms }
  const rules = { showsDiscount: true, goesOn: true }
  const rentBy = { by: 'typed', price: 320_000, periodMonth: 3 } as const
  const tenants = rentOf(
    { ...stored, ...corrected, rentBy },
    { schemes: [], stored },
    { ...rules, depositFollows: true },
  )
  const owners = proposedDeposit({ ...blankForm(''), ...corrected }, { ...blankForm(''), ...terms })
  const reserved = depositReserved(
    { agreePrice: 320_000, agreeDepositMonth: depositMonth },
    { agreePrice: 310_050, agreeDepositMonth: depositMonth, agreeDeposit: deposit },
  )
  expect([tenants.deposit, owners, reserved]).toEqual([expected, expected, expected])
})

// A discount of 9 leaves nine tenths: 340,000 becomes 306,000. The deposit of 340,000 was one full
// rent and falls with it, 500,000 wasn't and stays; a discount of 0 takes nothing off.
it.each([
  [{ leaseDiscountValue: 9, agreeDeposit: 340_000 }, [306_000, 306_000]],
  [{ leaseDiscountValue: 9, agreeDeposit: 500_000 }, [306_000, 500_000]],
  [{ leaseDiscountValue: 0, agreeDeposit: 340_000 }, [340_000, 340_000]],
])('takes the discount of a reservation off the rent of a stay: %o', (agreed, expected) => {
  const { price, deposit } = reservedTerms({ agreePrice: 340_000, agreeDepositMonth: 1, ...agreed }, 340_000)
  expect([price, deposit]).toEqual(expected)
})
