/** Gives a row the moment at which its link to sign lapses: a countdown runs from when its row came, however often that is drawn. */
export const withSignDeadline = <Row extends { signTimeoutSeconds?: number | null }>(row: Row) => ({
  ...row,
  signDeadline: row.signTimeoutSeconds ? Date.now() + row.signTimeoutSeconds * 1000 : undefined,
})
