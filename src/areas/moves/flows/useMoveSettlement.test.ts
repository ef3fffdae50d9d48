import { expect, it } from 'vitest'
import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import { allRights } from '@/areas/fees/rules/lineRights'
import { useMoveSettlement, type MoveSettlementOptions } from './useMoveSettlement'

const untouched = { open: [], decide: () => undefined }

it('knows which lines the system has made, though the preview answers them without saying so', async () => {
  const rent: QuitLine = { feeSubjectId: 'rent', feeDirection: 2, amount: 90_000, systemFul: true }
  const added: QuitLine = { feeSubjectId: 'damage', feeDirection: 1, amount: 5_000, systemFul: false }
  const request = { quiteDate: '2024-03-05', billDetails: [rent, added] } as QuitRequest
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
  for (const carries of [false, true]) {
    const settlement = open(carries)
    await settlement.begin()
    expect(settlement.lines.value.map(({ systemFul }) => systemFul)).toEqual([true, false])
  }
})
