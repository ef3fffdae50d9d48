/*
 * Picks the seeded records that the tour's tables are built from. first searches one table, and
 * samplesOf uses it to gather records that belong together, mostly around house h2. Anything
 * missing throws at once.
 */
import { addressOf } from '../../backend/areas/houses/rooms'
import { MAIN_COMPANY } from '../../backend/areas/houses/seed/stage'
import type { Store } from '../../backend/store'

/** The first record of the administrator's company that fits. */
export function first<Row extends object>(table: { all(): Row[] }, fits: (row: Row) => unknown = () => true): Row {
  // Rows without a tenantId belong to no company and stay in. The others must be the main
  // company's.
  const rows = table.all().filter(row => !('tenantId' in row) || row.tenantId === MAIN_COMPANY)
  const found = rows.find(fits)
  // Names the condition by its source text, which shows which sample is missing.
  if (!found) throw new Error(`The seeds have no record for ${fits}`)
  return found
}

/** The records that many screens are opened with. */
export function samplesOf(store: Store) {
  const site = (houseId: string) => ({ houseId, fullAddress: addressOf(store, store.houses.rooms.get(houseId)!) })
  // The contract whose first room is h2. The check-in and both bills below hang on it.
  const contract = first(store.tenantContracts, ({ roomIds }) => roomIds[0] === 'h2')
  return {
    site,
    /** A whole house that is let, with lock and meters. */
    house: { ...site('h2'), housePid: 'h2', houseType: 1 },
    contract: contract.id,
    checkIn: first(store.checkIns, ({ contractId }) => contractId === contract.id).id,
    ownerContract: first(store.ownerContracts, ({ homeIds }) => homeIds.includes('h2')).id,
    paidBill: contract.plannedBillIds[0]!,
    openBill: contract.plannedBillIds.at(-1)!,
    vendor: (brand: number) => first(store.vendorAccounts, account => account.brand === brand).id,
    // The screens expect the record's id as id, and the approval's own id as auditInstanceId.
    approval(scene: number) {
      const { id, bizId } = first(store.approvals, approval => approval.scene === scene)
      return { id: bizId, auditInstanceId: id, bizScene: scene }
    },
  }
}
export type Samples = ReturnType<typeof samplesOf>
