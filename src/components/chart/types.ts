/** What a chart shows, as plain data. How it is drawn is the business of `options.ts`. */
export type Chart = RoundChart | AxisChart

interface Common {
  /** For the slices or the series in order; the app's own colours follow when these run out. */
  colors?: readonly string[]
  /** How a value is written in labels and tips. */
  format?: (value: number) => string
}

export interface Slice {
  name: string
  value: number
  /** Written beside the slice, with a line to it. */
  label?: string
  /** Its entry in the legend, where that says more than its name. */
  legend?: string
}

export interface RoundChart extends Common {
  kind: 'ring' | 'pie'
  slices: readonly Slice[]
  /** In the middle of a ring. */
  title?: string
  subtitle?: string
  /** Below, unless said otherwise. */
  legend?: 'bottom' | 'right' | 'none'
}

export interface Series {
  name: string
  /** One for each category; null leaves a gap. */
  data: readonly (number | null)[]
  /** What the tip says of each point besides its value. */
  tips?: readonly string[]
}

/** A dashed line across the chart. */
export interface MarkLine {
  name: string
  value: number
  color: string
}

/** Columns stand, bars lie, the first at the top. Several series get a legend. */
export interface AxisChart extends Common {
  kind: 'line' | 'area' | 'column' | 'bar'
  categories: readonly string[]
  series: readonly Series[]
  /** Where the axis writes its values otherwise than `format`. */
  axisFormat?: (value: number) => string
  /** The axis runs from 0 to here in five steps; without it, it finds its own end. */
  max?: number
  /** Leaves out categories' labels beyond so many. Without it a curve labels a week's days, and columns a year's months. */
  mostLabels?: number
  /** Writes the values at their points. */
  valueLabels?: boolean
  markLines?: readonly MarkLine[]
}
