export {}

declare module '@/core/navigation' {
  interface Screens {
    /** `cid`: the employee's view. */
    'pages/dashboard/configureDashboard': { query: { cid?: string } }
  }
}
