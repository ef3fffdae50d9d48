/*
 * Runs `useMoveSettlement` against stubbed quits and previews and checks which lines, ticks and
 * new bills come out. Each case calls `begin` before anything else, since the new bills are there
 * only after it. The previews mostly echo the lines they are asked with, so a difference
 * afterwards comes from the settlement's own bookkeeping.
 */
import { expect, it } from 'vitest'
import type { PlanGroup } from '@/areas/billPlan/api'
import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import { allRights } from '@/areas/fees/rules/lineRights'
import { toast, toastText } from '@/core/feedback'
import { useMoveSettlement, type MoveSettlementOptions } from './useMoveSettlement'

/**
 * Two plans made here differ in the total alone, so a changed gist can come only from the amount.
 */
const planOf = (totalAmount: number): PlanGroup => ({
  ...{ name: '押金', feeDirection: 1 },
  bills: [{ billDate: '', beginDate: '', endDate: '', totalAmount, billDetails: [] }],
})
/**
 * With nothing open on either side, the settlement's `open` holds only its own changes.
 */
const untouched = { open: [], decide: () => undefined }

it('knows which lines the system has made, though the preview answers them without saying so', async () => {
  const rent: QuitLine = { feeSubjectId: 'rent', feeDirection: 2, amount: 90_000, systemFul: true }
  const added: QuitLine = { feeSubjectId: 'damage', feeDirection: 1, amount: 5_000, systemFul: false }
  const request = { quiteDate: '2024-03-05', billDetails: [rent, added] } as QuitRequest
  // The mark is dropped from each answered line, so it has to be taken from the asked line that is
  // alike. Lines without a match count as made by the system, which makes the false of `added` the
  // telling one.
  const preview: MoveSettlementOptions['preview'] = async ({ quitBillDetailList }) => ({
    code: 200,
    msg: '',
    data: {
      addCalDtoList: [],
      quitBillDetailList: quitBillDetailList.map(({ systemFul: _mark, ...line }) => line),
    },
  })
  const open = (carries: boolean) =>
    useMoveSettlement(
      {},
      {
        quit: { toRequest: () => request, areNewest: async () => true, own: untouched, owner: untouched },
        ...{
          mayCarry: true,
          carries,
          settle: preview,
          preview,
          lineRights: allRights,
          editLines: async () => undefined,
        },
      },
    )
  // Without a carry-over the lines are the settlement's own after `settle`; with one they are
  // those of the second preview, as 90,000 out less 5,000 in leaves 85,000 to carry.
  for (const carries of [false, true]) {
    const settlement = open(carries)
    await settlement.begin()
    expect(settlement.lines.value.map(({ systemFul }) => systemFul)).toEqual([true, false])
  }
})

it('strikes out the month that was tapped, also while the refund is carried over', async () => {
  // The months share subject and amount, so only the period tells them apart when the tapped line
  // is looked up among the own ones. A looser match would strike out January.
  const feeOf = (month: string): QuitLine => ({
    ...{ feeSubjectId: 'service', feeDirection: 1, amount: 10_000 },
    ...{ beginDate: `2024-${month}-01`, endDate: `2024-${month}-28` },
  })
  const deposit: QuitLine = { feeSubjectId: 'deposit', feeDirection: 2, amount: 90_000 }
  const request = { quiteDate: '2024-03-05', billDetails: [feeOf('01'), feeOf('02'), deposit] } as QuitRequest
  const settlement = useMoveSettlement(
    {},
    {
      quit: { toRequest: () => request, areNewest: async () => true, own: untouched, owner: untouched },
      ...{ mayCarry: true, carries: true, lineRights: allRights, editLines: async () => undefined },
      preview: async ({ quitBillDetailList }) => ({ code: 200, data: { addCalDtoList: [], quitBillDetailList } }),
    },
  )
  await settlement.begin()
  await settlement.removeLine(1)
  expect(settlement.lines.value.map(line => line.beginDate)).toEqual(['2024-01-01', undefined])
})

it('keeps the ticks of the other lines and of a changed one, also after a step back', async () => {
  const fee: QuitLine = { feeSubjectId: 'service', feeDirection: 1, amount: 10_000 }
  // Three lines that are alike: each mark may be used up by one line only, or a single tick would
  // spread to all of them.
  const request = { quiteDate: '2024-03-05', billDetails: [{ ...fee }, { ...fee }, { ...fee }] } as QuitRequest
  // Both settlements share this object, so the second finds the choices of the first.
  const steps = {}
  const open = async () => {
    const settlement = useMoveSettlement(steps, {
      quit: { toRequest: () => request, areNewest: async () => true, own: untouched, owner: untouched },
      ...{ mayCarry: false, lineRights: allRights },
      editLines: async (lines, at = 0) => lines.with(at, { ...lines[at]!, amount: 8_000 }),
      preview: async ({ quitBillDetailList }) => ({ code: 200, data: { addCalDtoList: [], quitBillDetailList } }),
    })
    await settlement.begin()
    return settlement
  }
  const ticksOf = ({ lines }: Awaited<ReturnType<typeof open>>) => lines.value.map(line => Boolean(line.isOccur))
  const settlement = await open()
  settlement.tickLine(0)
  settlement.tickLine(1)
  await settlement.changeLines(0)
  expect(ticksOf(settlement)).toEqual([true, true, false])
  await settlement.removeLine(1)
  // Clears earlier messages, so that the last check shows whether reopening warned of lost ticks.
  toast('')
  expect(ticksOf(await open())).toEqual([true, false])
  expect(toastText.value).toBe('')
})

it('knows of money that has come in for the new record alone', async () => {
  const answer = { addCalDtoList: [planOf(300)], quitBillDetailList: [] }
  const settlement = useMoveSettlement(
    {},
    {
      quit: { toRequest: () => ({}) as QuitRequest, areNewest: async () => true, own: untouched, owner: untouched },
      ...{ mayCarry: false, lineRights: allRights, editLines: async () => undefined },
      preview: async () => ({ code: 200, data: answer }),
    },
  )
  await settlement.begin()
  expect(await settlement.areNewest()).toBe(true)
  // The quit still says that it is the newest, so the false below comes from the bills alone: 300
  // before, 250 now.
  answer.addCalDtoList = [planOf(250)]
  expect(await settlement.areNewest()).toBe(false)
  // The newer bills are stored before the gists are compared, so they are shown although the
  // answer was false.
  expect(settlement.planned()).toEqual(answer.addCalDtoList)
})
