import { useFlow } from '@/core/navigation'

/** Every screen of a move calls this, the first one too: what the later ones hold then lives as long as the first. */
export const useKeptSteps = (isFirst = false) => useFlow('move', () => ({}), isFirst)
