import type icons from 'lucide-static/font/info.json'

/** Any icon of the Lucide set. */
export type IconName = keyof typeof icons
