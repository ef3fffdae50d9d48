import type { Query } from './types'

/**
 * Routes that open another route's screen. Messages, links and older parts of
 * the business know these names; `query` holds what tells the twins apart.
 */
export const aliases: Record<string, { route: string; query?: Query }> = {
  'pages/index/index': { route: 'pages/index/home' },
  'pages/index/message': { route: 'pages/index/home', query: { key: 'message' } },
  'pages/index/mine': { route: 'pages/index/home', query: { key: 'user' } },
  'pages/mine/search': { route: 'pages/register/search' },
  'pages/mine/set-password': { route: 'pages/mine/change-password', query: { kind: 'first' } },
  'pages/mine/changeSafePassword': { route: 'pages/mine/change-password', query: { kind: 'safe' } },
  'pages/mine/authenticationInfoPerson': { route: 'pages/mine/authentication-detail', query: { allPictures: 1 } },
  'pages/house/index/whole': { route: 'pages/house/detail', query: { kind: 'whole' } },
  'pages/house/index/new-whole': { route: 'pages/house/detail', query: { kind: 'whole' } },
  'pages/house/index/share-detail': { route: 'pages/house/detail', query: { kind: 'shared' } },
  'pages/house/index/single-detail': { route: 'pages/house/detail', query: { kind: 'centralized' } },
  'pages/house/index/single-public-detail': { route: 'pages/house/detail', query: { kind: 'centralized' } },
  'pages/mine/webView': { route: 'pages/plugin/webView', query: { isDirect: 1 } },
}
