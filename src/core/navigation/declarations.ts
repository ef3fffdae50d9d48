/* eslint-disable @typescript-eslint/no-empty-object-type -- the areas fill these interfaces */

/**
 * Every screen by its route, with what it takes and gives. Each area adds its own in its `screens.ts`:
 * `'pages/wallet/selectWallet': { query: { receiveAccountId?: string }; input: Wallet[]; result: Wallet }`.
 * A screen that takes and gives nothing is `Plain`.
 */
export interface Screens {}

/** Each area's table of aliases under the area's name: `houses: typeof aliases`. */
export interface Aliases {}

/** The state of each flow over several screens, by the flow's name. */
export interface Flows {}

/* eslint-enable @typescript-eslint/no-empty-object-type */

export type Plain = Record<never, never>

/** Routes that open another route's screen; `query` holds what tells the twins apart. */
export type AliasTable = Record<
  `pages/${string}`,
  { [R in keyof Screens]: { route: R; query?: Partial<DeclaredQuery<Screens[R]>> } }[keyof Screens]
>

type AliasRoute = { [Area in keyof Aliases]: keyof Aliases[Area] }[keyof Aliases]
type AliasAt<R, Table = Aliases[keyof Aliases]> = Table extends unknown ? Table[R & keyof Table] : never

export type Route = keyof Screens | AliasRoute

type NoQuery = Record<string, never>
type DeclaredQuery<Screen> = Screen extends { query: infer Q } ? Q : NoQuery

/** An alias takes and gives what its screen does, unless it has a declaration of its own. */
type ScreenAt<R> = R extends keyof Screens
  ? Screens[R]
  : AliasAt<R> extends { route: infer Target extends keyof Screens }
    ? Screens[Target]
    : never

export type QueryOf<R extends Route> = R extends keyof Screens
  ? DeclaredQuery<Screens[R]>
  : AliasAt<R> extends { query: infer Preset }
    ? Omit<DeclaredQuery<ScreenAt<R>>, keyof Preset>
    : DeclaredQuery<ScreenAt<R>>

type Part<Screen, Key extends string> = Screen extends unknown
  ? Key extends keyof Screen
    ? Screen[Key]
    : undefined
  : never

export type InputOf<R extends Route> = Part<ScreenAt<R>, 'input'>
export type ResultOf<R extends Route> = Part<ScreenAt<R>, 'result'>

/** Where the route is one of several, the query and the input must suit each of them. */
export type QueryFor<R extends Route> = (R extends unknown ? (query: QueryOf<R>) => void : never) extends (
  query: infer Q,
) => void
  ? Q
  : never
type InputFor<R extends Route> = (R extends unknown ? (input: InputOf<R>) => void : never) extends (
  input: infer Input,
) => void
  ? Input
  : never

type QueryArgument<Q> = Plain extends Q ? [query?: Q] : [query: Q]

/** A misspelt route is inferred as all routes at once. With these arguments the compiler then points at the route. */
type Misspelt = [query?: never, input?: never]

/** What follows the route in a call: as much of query and input as the screen demands. */
export type OpenArguments<R extends Route> = Route extends R
  ? Misspelt
  : undefined extends InputFor<R>
    ? [...QueryArgument<QueryFor<R>>, input?: InputFor<R>]
    : [query: QueryFor<R>, input: InputFor<R>]

/** For the ways to a screen that carry only an address. A screen that demands an input can't be reached by them. */
export type AddressArguments<R extends Route> = Route extends R
  ? Misspelt
  : undefined extends InputFor<R>
    ? QueryArgument<QueryFor<R>>
    : [needsInput: never]

type AsText<Value> = Value extends string | number | boolean ? `${Value}` : undefined

/** A query as its screen receives it: every value is text. */
export type ReceivedQuery<Q> = { readonly [Key in keyof Q]: AsText<Q[Key]> }
