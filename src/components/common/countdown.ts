/** "1:2:5", "2:5" and "59"; in three parts "01:02:05", and in two "02:05". */
export function countdownText(seconds: number, count?: 2 | 3): string {
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  if (count)
    return parts
      .slice(-count)
      .map(part => String(part).padStart(2, '0'))
      .join(':')
  // Only leading zeros go: without its minutes "1:0:5" would read as a minute and five seconds.
  return parts.slice(parts.findIndex(Boolean)).join(':')
}
