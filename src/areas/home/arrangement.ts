/**
 * What is kept once the user has arranged what they see as `now`. The rest of `before` is out of their sight, as where their
 * rights don't open it at present: it stays behind what it has followed.
 */
export function keepUnseen<Kept>(
  before: readonly Kept[],
  isSeen: (one: Kept) => boolean,
  now: readonly Kept[],
): Kept[] {
  const list = [...now]
  before.forEach((one, index) => {
    if (isSeen(one) || list.includes(one)) return
    const leader = before.slice(0, index).findLast(other => list.includes(other))
    list.splice(leader === undefined ? 0 : list.indexOf(leader) + 1, 0, one)
  })
  return list
}
