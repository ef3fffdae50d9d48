/** For a page's `useForm`: the sections of `ContractSections` are checked from the top down. "own" is the place of the page's. */
export const sectionOrder = [
  'house',
  'tenant',
  'principal',
  'term',
  'rent',
  'fees',
  'checkIns',
  'own',
  'extras',
  'signing',
].map(section => ({ section }))
