import type { Annex, FileRecord } from '@/core/api/files'

export const ANNEX_BIZ_TYPE = 4

/** The places for the files of an application for payment. */
export const annexSlots = [
  { subBizType: 5, orderIndex: 1, label: '客户收款信息', max: 1 },
  { subBizType: 6, orderIndex: 2, label: '纸质押金条', max: 1 },
  { subBizType: 7, orderIndex: 3, label: '委托收款书', max: 1 },
  { subBizType: 8, orderIndex: 4, label: '发票附件', max: 1 },
  { subBizType: 4, orderIndex: 5, label: '更多附件', max: 24 },
] as const

const inSlots = (files: readonly FileRecord[]): Annex[] =>
  annexSlots.flatMap(({ subBizType }) =>
    files.filter(file => file.subBizType === subBizType).map(({ id }) => ({ id, subBizType, bizType: ANNEX_BIZ_TYPE })),
  )

/** What a request says of the files. One that has no slot was never shown, so it doesn't count as removed. */
export function annexChanges(files: readonly FileRecord[], before: readonly FileRecord[] = []) {
  const annexList = inSlots(files)
  const rmAnnexIdList = inSlots(before)
    .map(({ id }) => id)
    .filter(id => !annexList.some(annex => annex.id === id))
  return { annexList, rmAnnexIdList }
}
