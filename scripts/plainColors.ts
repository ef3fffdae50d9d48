import type { AtRule, Declaration, Plugin, Rule } from 'postcss'

const MIX = /color-mix\(in srgb, (.+) (\d+)%, (.+)\)$/

/**
 * For web views that can't mix colours (before Chrome 111): they show the larger part alone. A mere second declaration
 * wouldn't do, for one with a variable is found wanting only after the others have gone.
 */
export const plainColors: Plugin = {
  postcssPlugin: 'plain-colors',
  Declaration(declaration: Declaration, { AtRule }) {
    const [, color, share, other] = MIX.exec(declaration.value) ?? []
    const rule = declaration.parent as Rule
    if (!color || !other || (rule.parent as AtRule | undefined)?.name === 'supports') return
    const value = Number(share) < 50 ? other : color
    const fallback = new AtRule({ name: 'supports', params: 'not (color: color-mix(in srgb, red, red))' })
    fallback.append(rule.clone({ nodes: [declaration.clone({ value })] }))
    rule.after(fallback)
  },
}
