/** The numbers in a table of named codes. */
export type CodeOf<Names> = Names[keyof Names]

/** The colours in which states stand everywhere. */
export type StateTone = 'free' | 'let' | 'due' | 'overdue' | 'left' | 'off' | 'info'

/** What a state is called, and its colour. */
export interface StateLook {
  text: string
  tone: StateTone
}

export type StateLooks<Code extends number> = Record<Code, StateLook>

/** The look of a state. The back end's own `text` comes first, and a code that the app doesn't know is grey. */
export function stateLook(looks: Partial<StateLooks<number>>, code: number | undefined, text?: string): StateLook {
  const look = code === undefined ? undefined : looks[code]
  return { text: text || (look?.text ?? ''), tone: look?.tone ?? 'off' }
}

/** For words and figures. */
export const toneColor = (tone: StateTone): string => `var(--ink-${tone})`
/** For what lies behind them, and for marks without words. */
export const toneFill = (tone: StateTone): string => `var(--state-${tone})`
