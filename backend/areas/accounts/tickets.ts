/*
 * Keeps values in memory under a key until a lifetime has passed on the clock it was given.
 * `issue` stores one and hands back its key, `read` looks without using it up, and `take` reads
 * and then deletes, so a second `take` finds nothing.
 */
import { randomUUID } from 'node:crypto'

/** Secrets that open something for a while, and once when they are taken. */
export class Tickets<Value> {
  private readonly issued = new Map<string, { value: Value; expires: number }>()

  constructor(
    private readonly now: () => number,
    private readonly lifetime: number,
  ) {}

  issue(value: Value, key: string = randomUUID()): string {
    // Issuing again under the same key replaces the old value and starts its lifetime anew.
    this.issued.set(key, { value, expires: this.now() + this.lifetime })
    return key
  }

  read(key: string): Value | undefined {
    const ticket = this.issued.get(key)
    return ticket && ticket.expires > this.now() ? ticket.value : undefined
  }

  take(key: string): Value | undefined {
    const value = this.read(key)
    this.issued.delete(key)
    return value
  }
}
