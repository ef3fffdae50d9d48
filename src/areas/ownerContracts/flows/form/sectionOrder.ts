/** For a form's `useForm`: the sections of an owner's contract are checked from the top down. */
export const sectionOrder = ['scope', 'owner', 'agent', 'payee', 'term', 'rent', 'split', 'fees', 'signing'].map(
  section => ({ section }),
)
