import wire from 'virtual:wire'
import { createWireReader } from './wire'

// A file of its own, since its table of all records isn't needed before the first request.
export const wireReader = createWireReader(wire)
