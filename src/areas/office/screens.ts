/*
 * Adds the office pages to the `Screens` map of core navigation, purely as types. Each key is a
 * page path, and its entry says which query the page takes, what input it may be handed and what
 * result it gives back. The imports make this a module, so the `declare module` block merges into
 * the existing interface instead of declaring a new module.
 */
import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { ChosenBuilding } from '@/areas/houses/api/floors'
import type { BulletinHouse } from './api/bulletins'
import type { ShareOutcome, Todo } from './api/todos'

declare module '@/core/navigation' {
  interface Screens {
    'pages/addressBook/index': Plain
    'pages/addressBook/addressInfo': { query: { id: string } }
    'pages/aiChat/index': Plain
    'pages/aiChat/chat': { query: { moduleMark?: string } }
    'pages/bulletin/index': Plain
    'pages/bulletin/detail': { query: { id: string } }
    'pages/bulletin/add': { query: { id?: string }; result: true }
    /** With `pathType` the list opens narrowed to the first chosen building. */
    'pages/bulletin/projectAddress': {
      query: { pathType?: string }
      /**
       * Optional, so the page must also open with nothing chosen; the result has the same shape
       * and can be passed in again as the next input.
       */
      input?: ChosenBuilding[]
      result: ChosenBuilding[]
    }
    'pages/bulletin/selectHousePage': { input?: BulletinHouse[]; result: BulletinHouse[] }
    'pages/knowledge/index': Plain
    'pages/knowledge/detail': { query: { id: string } }
    'pages/problem/feedback': Plain
    'pages/problem/index': Plain
    'pages/problem/detail': { query: { id: string } }
    'pages/todoShare/addPending': Plain
    'pages/todoShare/assigned': { input: Todo; result: ShareOutcome }
    'pages/todoShare/list': Plain
    'pages/todoShare/pendingDetails': { query: { id: string; type?: 'detail' } & FromMessage }
  }
}
