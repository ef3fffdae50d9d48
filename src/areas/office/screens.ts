import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/addressBook/index': Plain
    'pages/addressBook/addressInfo': { query: { id: string } }
    'pages/aiChat/index': Plain
    'pages/bulletin/index': Plain
    'pages/knowledge/index': Plain
    'pages/problem/feedback': Plain
    'pages/todoShare/list': Plain
    'pages/todoShare/pendingDetails': { query: { id: string; type?: 'detail' } & FromMessage }
  }
}
