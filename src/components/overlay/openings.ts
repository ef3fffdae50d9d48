import { ref } from 'vue'

/** Counts the pop-ups that have come into sight. */
export const openings = ref(0)
