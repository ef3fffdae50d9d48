/*
 * Finds out which meter balances can move to another house and works them into settlement lines.
 * `load` has to finish before `applyTo` is of use, because until then the transfer is empty.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { askDecision } from '@/components/configured/useDecision'
import { getMeterTransfer, type MeterTransfer, type QuitLine } from '../api'
import { kindsIn, kindsMoved, withCarryOver } from '../rules/carryOver'
import { meterCarryOver } from '../rules/decisions'
import type { QuitView } from '../rules/views'

export interface NewHouse {
  houseId: string
  housePid?: string
  deptId?: string
}

/** Which balances move along to the house `to`. Without a house none do. */
export function useMeterCarryOver(to: NewHouse | undefined) {
  const transfer = shallowRef<MeterTransfer>({})
  const usual = ref<number[]>([])
  const isEditable = ref(false)
  const kinds = computed(() => kindsIn(transfer.value))

  /** `before`: the lines of the settlement that is submitted again. */
  async function load({ houseId, housePid }: QuitView, before: readonly QuitLine[] = []) {
    if (!to || !houseId) return
    const origin = { originDeviceHouseId: houseId, originDeviceHousePid: housePid }
    const query = { ...origin, newDeviceHouseId: to.houseId, newDeviceHousePid: to.housePid }
    // Both answers are awaited before anything is set, since the usual kinds depend on the two
    // together. The decision is asked for the new house's department.
    const [{ deviceList, isEdit }, { data = {} }] = await Promise.all([
      askDecision(meterCarryOver, to.deptId),
      getMeterTransfer(query, { silent: true }),
    ])
    transfer.value = data
    isEditable.value = isEdit
    // The lines of an earlier settlement count just where the choice is editable; otherwise an
    // empty list stands in for them.
    usual.value = kindsMoved(data, isEdit ? before : [], deviceList)
  }

  const applyTo = (lines: QuitLine[], chosen: readonly number[]) =>
    to ? withCarryOver(lines, transfer.value, chosen, to.houseId) : lines

  return reactive({ kinds, usual, isEditable, load, applyTo })
}
