// What the app uses and the oldest web views (`phone/settings.ts`) lack. `main.ts` loads it before anything else.

function complete(prototype: object, functions: object): void {
  for (const [name, value] of Object.entries(functions))
    if (!(name in prototype)) Object.defineProperty(prototype, name, { value, configurable: true, writable: true })
}

complete(Array.prototype, {
  toSorted<Item>(this: Item[], compare?: (one: Item, other: Item) => number) {
    return [...this].sort(compare)
  },
  toReversed<Item>(this: Item[]) {
    return [...this].reverse()
  },
  toSpliced<Item>(this: Item[], ...change: [number, number, ...Item[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  with<Item>(this: Item[], index: number, item: Item) {
    const copy = [...this]
    copy[index < 0 ? copy.length + index : index] = item
    return copy
  },
})

complete(Element.prototype, {
  checkVisibility(this: Element) {
    for (let box = this.parentElement; box; box = box.parentElement)
      if (getComputedStyle(box).contentVisibility === 'hidden') return false
    return this.getClientRects().length > 0
  },
})

// Without the property, Vue writes the attribute for false as well, and styles take that for true.
if (!('inert' in HTMLElement.prototype))
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    get(this: HTMLElement) {
      return this.hasAttribute('inert')
    },
    set(this: HTMLElement, isInert: boolean) {
      this.toggleAttribute('inert', isInert)
    },
  })
