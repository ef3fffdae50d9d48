import { ref, watchEffect } from 'vue'
import { storage } from './storage'

const LAUNCH_COLOR = '#0A87F8'
const COMPANY_DEFAULT = '#165DFF'

export const themeColor = ref(COMPANY_DEFAULT)

/** "#0A87F8" gives "10, 135, 248"; undefined for anything but three or six hexadecimal digits. */
function colorChannels(color: string): string | undefined {
  const digits = color.replace(/^#/, '').replace(/^(.)(.)(.)$/, '$1$1$2$2$3$3')
  if (!/^[0-9a-f]{6}$/i.test(digits)) return undefined
  return [0, 2, 4].map(start => parseInt(digits.slice(start, start + 2), 16)).join(', ')
}

export function setThemeColor(color: string | undefined): void {
  if (!color) return
  themeColor.value = color
  storage.set('themeColor', color)
}

/** The company's colour, or the standard one for a company without. */
export function applyCompanyColor(color: string | undefined): void {
  setThemeColor(color || COMPANY_DEFAULT)
}

/**
 * Android enlarges every text by the user's font size, also where its size was worked out from the room it has. Styles
 * that do so divide by this.
 */
function measureTextZoom(): void {
  const { style } = document.documentElement
  style.fontSize = '100px'
  const zoom = parseFloat(getComputedStyle(document.documentElement).fontSize) / 100
  style.fontSize = ''
  style.setProperty('--text-zoom', String(zoom || 1))
}

export function startTheme(): void {
  measureTextZoom()
  setThemeColor(storage.get<string>('themeColor') || LAUNCH_COLOR)
  watchEffect(() => {
    const channels = colorChannels(themeColor.value)
    const { style } = document.documentElement
    style.setProperty('--themeColor', channels ? themeColor.value : '')
    style.setProperty('--themeColorRgb', channels ?? '')
  })
}
