/**
 * Gives types to two virtual modules, so imports of them compile.
 */
declare module 'virtual:wire' {
  import type { Wire } from './request/wire'

  const wire: Wire
  export default wire
}

declare module 'virtual:icons'
