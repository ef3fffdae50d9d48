/** The fields of a contract from which its bills follow. */
export const plannedFields = [
  ...(['contractMode', 'beginTime', 'endTime', 'price', 'deposit', 'depositMonth', 'periodMonth'] as const),
  ...(['predictRent', 'payPattern', 'payPatternValue', 'freeYear', 'freeMonth', 'freeDays'] as const),
  ...(['freePeriodPosition', 'zeroRentPeriod', 'scatteredInfoBefore', 'scatteredInfoAfter', 'stagedList'] as const),
  ...(['otherExpenses', 'isProduceRentDeposit', 'signType', 'houseId', 'deptId'] as const),
  ...(['contractId', 'contractPid', 'isReset'] as const),
]

/** What a contract says of a fixed rent alone. */
export const fixedRentFields = [
  ...(['price', 'depositMonth', 'freeYear', 'freeMonth', 'freeDays', 'freePeriodPosition'] as const),
  ...(['payPattern', 'zeroRentPeriod'] as const),
]
