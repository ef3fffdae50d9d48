/** Records in the order in which they came, found by id and by what else they are asked for. */
export class Table<Row extends { id: string }, Key extends string = never> {
  private readonly rows = new Map<string, Row>()
  private readonly gone = new Map<string, Row>()
  private readonly found = {} as Record<Key, Map<string, Row[]>>
  private readonly indexes: { valuesOf: (row: Row) => string[]; found: Map<string, Row[]> }[]

  constructor(keys: Record<Key, (row: Row) => string | string[] | undefined>) {
    this.indexes = (Object.keys(keys) as Key[]).map(key => ({
      valuesOf: row => [keys[key](row) ?? []].flat(),
      found: (this.found[key] = new Map()),
    }))
  }

  get size(): number {
    return this.rows.size
  }

  get(id: string | undefined): Row | undefined {
    return id === undefined ? undefined : this.rows.get(id)
  }

  /** Also one that was removed: approvals, and records of what happened, still show it. */
  known(id: string | undefined): Row | undefined {
    return id === undefined ? undefined : (this.rows.get(id) ?? this.gone.get(id))
  }

  removed(): Row[] {
    return [...this.gone.values()]
  }

  /** Those of the ids that are still there. */
  among(ids: readonly string[] = []): Row[] {
    return ids.flatMap(id => this.rows.get(id) ?? [])
  }

  all(): Row[] {
    return [...this.rows.values()]
  }

  by(key: Key, value: string | undefined): readonly Row[] {
    return (value !== undefined && this.found[key].get(value)) || []
  }

  /**
   * Write a record that comes by the thousand with a plain field first. Where it begins with a spread,
   * the engine gives each one a layout of its own, and every pass over the table takes several times as long.
   */
  add(row: Row): Row {
    this.rows.set(row.id, row)
    this.enter(row)
    return row
  }

  remove(row: Row): void {
    this.rows.delete(row.id)
    this.gone.set(row.id, row)
    this.take(row)
  }

  /** For fields that records are asked for by; the others are simply set. */
  change(row: Row, changes: Partial<Row>): void {
    this.take(row)
    Object.assign(row, changes)
    this.enter(row)
  }

  private enter(row: Row): void {
    for (const { valuesOf, found } of this.indexes) {
      for (const value of valuesOf(row)) {
        const rows = found.get(value)
        if (rows) rows.push(row)
        else found.set(value, [row])
      }
    }
  }

  private take(row: Row): void {
    for (const { valuesOf, found } of this.indexes) {
      for (const value of valuesOf(row))
        found.set(
          value,
          found.get(value)!.filter(other => other !== row),
        )
    }
  }
}
