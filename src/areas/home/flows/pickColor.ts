/*
 * Lets the user pick the app's colour from a fixed list and applies it, confirming with a toast
 * only when the choice differs.
 */
import { pickRows } from '@/components/pickers/pick'
import { toast } from '@/core/feedback'
import { session } from '@/core/session'
import { chooseColor, chosenColor } from '@/core/theme'

/** Dark enough for white words on them. */
const colors: readonly { name: string; value?: string }[] = [
  { name: '企业主题色' },
  { name: '蓝色', value: '#165DFF' },
  { name: '青色', value: '#0B7C94' },
  { name: '绿色', value: '#0A7F5A' },
  { name: '橙色', value: '#B85C00' },
  { name: '玫红', value: '#C2336B' },
  { name: '紫色', value: '#7456F1' },
]

/** The user's own colour for the app, on this phone. */
export async function pickColor(): Promise<void> {
  const present = colors.findIndex(({ value }) => value === chosenColor())
  // Without a picked row `row` falls back to `present`, so nothing changes, even when that is -1
  // for a colour not in the list.
  const [row = present] = (await pickRows('主题色', [colors.map(({ name }) => name)], [present])) ?? []
  if (row === present) return
  chooseColor(colors[row]?.value, session.employee.value?.apartmentColor)
  toast('主题色已切换')
}
