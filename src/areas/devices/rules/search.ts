/** What lists of locks and meters are narrowed by, through the house that a device is in. */
export interface DeviceSearch {
  fuzzyKeyword?: string
  fuzzyQueryType?: number | string
  cityId?: string
  areaId?: string
  townId?: string
  deptId?: string
  maintainerId?: string
  houseType?: number | string | null
  /** The devices in the houses of this tenant contract. */
  contractId?: string
}

/** `fuzzyQueryType`: where the keyword is looked for. */
export const DeviceKeyword = {
  anywhere: 0,
  houseNumber: 1,
  address: 2,
  project: 3,
  serial: 4,
  doorplate: 5,
  tenantName: 11,
  tenantPhone: 12,
  occupantName: 13,
  occupantPhone: 14,
} as const

/** `serialName` is what this kind of device calls its number. */
export const deviceKeywords = (serialName: string) => [
  { id: DeviceKeyword.anywhere, name: '综合检索' },
  { id: DeviceKeyword.houseNumber, name: '房源编号' },
  { id: DeviceKeyword.address, name: '房源地址' },
  { id: DeviceKeyword.project, name: '项目地址' },
  { id: DeviceKeyword.serial, name: serialName },
  { id: DeviceKeyword.doorplate, name: '房号地址' },
  { id: DeviceKeyword.tenantName, name: '承租人名称' },
  { id: DeviceKeyword.tenantPhone, name: '承租人电话' },
  { id: DeviceKeyword.occupantName, name: '入住人名称' },
  { id: DeviceKeyword.occupantPhone, name: '入住人电话' },
]
