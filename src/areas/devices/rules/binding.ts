/** Why a device couldn't be bound; not every gateway tells. */
export const BindFailure = { boundHere: 1, otherCompany: 2 } as const

export function bindRefusal({ failType, message = '' }: { failType?: number; message?: string }, noun = '门锁') {
  const titles: Record<number, string> = {
    [BindFailure.boundHere]: `此设备已被绑定在“${message}”`,
    [BindFailure.otherCompany]: `此${noun}已被其他公寓绑定`,
  }
  // A missing or unlisted `failType` finds no title, so the message itself becomes the title. If
  // that is empty too, the general text below is used.
  const title = titles[failType ?? 0] ?? message
  if (!title) return { title: `${noun}绑定失败`, tips: '请核对设备，若已绑定在别处，请先解绑', confirmText: '关闭' }
  return { title, tips: '请先将设备解绑后，再进行绑定', confirmText: '关闭' }
}
