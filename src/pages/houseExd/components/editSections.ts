import { EditType } from '@/areas/houses/codes'

const titles: Record<number, string> = {
  [EditType.filing]: '编辑备案信息',
  [EditType.accounts]: '编辑水电燃户号信息',
  [EditType.other]: '编辑其他信息',
}

/** What an edit screen shows: all, or the one section that it was opened for. The others keep their values and are saved too. */
export function editSections(editType: string | undefined, wholeTitle: string) {
  const title = titles[Number(editType)]
  const shows = (type: number) => !title || Number(editType) === type
  return {
    title: title ?? wholeTitle,
    basic: !title,
    filing: shows(EditType.filing),
    accounts: shows(EditType.accounts),
    other: shows(EditType.other),
  }
}
