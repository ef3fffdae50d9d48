import { ref, watchEffect } from 'vue'
import { storage } from './storage'

const LAUNCH_COLOR = '#0A87F8'
const COMPANY_DEFAULT = '#165DFF'

export const themeColor = ref(COMPANY_DEFAULT)

/** "#0A87F8" gives "10, 135, 248"; undefined for anything but three or six hexadecimal digits. */
function colorChannels(color: string): string | undefined {
  const short = /^#?([0-9a-f])([0-9a-f])([0-9a-f])$/i.exec(color)
  const digits = short
    ? short
        .slice(1)
        .map(digit => digit + digit)
        .join('')
    : /^#?([0-9a-f]{6})$/i.exec(color)?.[1]
  return digits && [0, 2, 4].map(start => parseInt(digits.slice(start, start + 2), 16)).join(', ')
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
    const style = document.documentElement.style
    if (channels) {
      style.setProperty('--themeColor', themeColor.value)
      style.setProperty('--themeColorRgb', channels)
    } else {
      style.removeProperty('--themeColor')
      style.removeProperty('--themeColorRgb')
    }
  })
}
