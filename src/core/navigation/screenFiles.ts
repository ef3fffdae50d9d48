import 'virtual:icons'
import '../slowTaps'
import type { Component } from 'vue'

/** How each screen is loaded. With what every screen depends on this table is large, so it stays out of the first load. */
export const screenFiles = import.meta.glob<{ default: Component }>([
  '/src/pages/**/*.vue',
  '!/src/pages/**/components/**',
])
