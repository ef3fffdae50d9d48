// For the tests of menus.

class EveryMark extends Set<string> {
  override has() {
    return true
  }
}

export const allMarks = new EveryMark()
export const noMarks = new Set<string>()
export const typesOf = (items: { type: string }[]) => items.map(item => item.type).join(' ')
