/*
 * Checks what an edited house or project sends back to the gateway. Most tests load a partial view
 * into a blank form through `unchanged` and send it untouched, so what they see comes from the
 * conversions alone. The others empty a field first, or take a project through its own form.
 */
import { expect, it } from 'vitest'
import type { HouseView } from '../api/view'
import type { ViewedProject } from '../api/projects'
import { editableOf, projectFormOf, projectIn } from '../rules/convert'
import { blankHouse, reopened } from '../rules/records'
import { sentHouse, type HouseToEdit } from './formData'

/** The form of a saved house, sent as it was loaded. */
function unchanged(view: Partial<HouseView>, property?: HouseToEdit['property']) {
  const house = view as HouseView
  const form = reopened(blankHouse(), { ...editableOf(house), ...property })
  // The JSON round trip drops keys that are undefined, so `not.toHaveProperty` speaks of what
  // would really be sent.
  return JSON.parse(JSON.stringify(sentHouse(form, { house, property, fields: {} }))) as object
}

it('leaves open what a saved house leaves open', () => {
  const sent = unchanged({ orientation: 0, userLimit: 0, currentFloor: -1, propertyFees: undefined })
  // An untouched floor below ground goes back as its number in a string, and missing fees become
  // 0.
  expect(sent).toMatchObject({ orientation: 0, userLimit: 0, currentFloor: '-1', propertyFees: 0 })
  for (const choice of ['viewType', 'waterType', 'houseBizMode', 'kitchen']) expect(sent).not.toHaveProperty(choice)
})

it('leaves open what a saved project leaves open', () => {
  const sent = projectIn(
    projectFormOf({ name: '西溪店', projectConfig: [], heatingType: 2 } as unknown as ViewedProject),
  )
  const { waterType, electricityType, heatingType, houseBizMode } = sent
  expect([waterType, electricityType, heatingType, houseBizMode]).toEqual([undefined, undefined, 2, undefined])
})

it('takes away what was emptied, and nothing that the view kept back', () => {
  const house = { houseInnerArea: 30 } as HouseView
  const form = { ...reopened(blankHouse(), editableOf(house)), houseInnerArea: undefined }
  const sent = sentHouse(form, { house, fields: {} })
  // The inner area came as 30 and was emptied, hence null; `houseArea` never came, so it stays
  // undefined.
  expect([sent.houseInnerArea, sent.houseArea]).toEqual([null, undefined])
})

it('sends a property back to whoever may not see it, and none where none came', () => {
  expect(unchanged({ propertyNo: '0571', taxpayerType: 3 })).toMatchObject({ propertyNo: '0571', taxpayerType: 3 })
  expect(unchanged({})).not.toHaveProperty('propertyOwnerList')
  // With a loaded property all its fields are sent, even the blank owner list.
  expect(unchanged({}, { propertyNo: '0571' })).toMatchObject({ propertyNo: '0571', propertyOwnerList: [] })
})

it('takes over older certificate numbers as they are kept today', () => {
  const sent = unchanged({ idCard: '3301 0619 9503 1512 32', businessLicense: ' 91330106ma2abcd12x' })
  expect(sent).toMatchObject({ idCard: '330106199503151232', businessLicense: '91330106MA2ABCD12X' })
})
