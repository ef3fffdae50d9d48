import { HOME, open, type QueryOf } from '@/core/navigation'

/** Leaves all that led to a change of houses for the board, with home beneath it. */
export function showBoard(query: QueryOf<'pages/house/index/index'> = {}): void {
  void open(HOME)
  void open('pages/house/index/index', query)
}
