/** "1:2:5", "2:5" and "59"; padded, "01:02:05". */
export function countdownText(seconds: number, padded = false): string {
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  if (padded) return parts.map(part => String(part).padStart(2, '0')).join(':')
  // Only leading zeros go: without its minutes "1:0:5" would read as a minute and five seconds.
  return parts.slice(parts.findIndex(Boolean)).join(':')
}
