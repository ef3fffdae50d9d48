declare module 'virtual:wire' {
  import type { Wire } from './wire'

  const wire: Wire
  export default wire
}
