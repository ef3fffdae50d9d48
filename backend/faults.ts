/** A way in which the service can fail, for tests. Several can hold at once, for one path or for all. */
export interface Fault {
  /** Holds for this path only. */
  path?: string
  /** How many requests it applies to; without it, all until the faults are cleared. */
  times?: number
  /** Answered in place of the real reply: 401, 113, 10000 with `y` and `h`, 500 … */
  reply?: { code: string; msg?: string; data?: object | number; y?: string; h?: string }
  /** The HTTP status of an answer without a reply. */
  status?: number
  /** Milliseconds before the request is handled. */
  delay?: number
  /** The connection ends before the request is handled. */
  cut?: boolean
  /** The handler acts, and then its reply is lost on the way. */
  loseReply?: boolean
  /** The token is replaced by a new one. */
  renewToken?: boolean
  /** Tag, key and initialisation vector, joined by ":": the server then enciphers as such a gateway does. */
  cipher?: string
}

export class Faults {
  private list: Fault[] = []

  add(fault: Fault): void {
    this.list.push({ ...fault })
  }

  clear(): void {
    this.list = []
  }

  /** All faults that apply to this request, merged. */
  meet(path: string): Fault {
    const met = this.list.filter(fault => fault.path === undefined || fault.path === path)
    for (const fault of met) if (fault.times !== undefined) fault.times--
    this.list = this.list.filter(fault => fault.times !== 0)
    return Object.assign({}, ...met) as Fault
  }
}
