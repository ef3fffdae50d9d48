/** Each area adds the list of its rights here, in its `marks.ts`. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface AreaMarks {}

/** The name of a right. */
export type Mark = AreaMarks[keyof AreaMarks][number]

/** The rights that somebody holds. */
export interface HeldMarks {
  has(mark: Mark): boolean
}
