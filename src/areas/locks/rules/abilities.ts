import { Brand, brandName, type ByBrand } from '@/areas/devices/rules/brands'

/** Every smart lock takes keys and gives temporary passwords while its gateway is online; these go beyond that. */
type LockAbility =
  /** Keys can be issued while its gateway is offline. */
  | 'authorizesOffline'
  /** So can temporary passwords. */
  | 'givesTempPasswordOffline'
  /** Temporary passwords can be deleted; most locks work them out by themselves. */
  | 'deletesTempPasswords'
  /** A temporary password opens once. */
  | 'givesPasswordsForOnce'
  /** A new password works only once a code has been typed on the lock. */
  | 'activatesPasswords'
  | 'extendsPasswords'
  /** What comes back of a change that failed is put in words for users. */
  | 'tellsWhatFailed'
  /** It gives Bluetooth keys to those who live there, and to nobody else. */
  | 'givesKeysToOccupants'
  /** It opens to faces, which are learnt from photos. */
  | 'knowsFaces'
  | 'hasAdminPassword'
  | 'reportsAlarms'
  /** It opens from afar while it is online. */
  | 'opensFromAfar'
  /** Over Bluetooth, only its vendor's mini program can talk to it. */
  | 'needsMiniProgram'
  /** What its vendor knows of it can be changed. */
  | 'hasVendorInfo'
  /** The locks of a batch are sent together in the end, also those that their rows have bound. */
  | 'bindsInBatches'

/** What the locks of each brand can do. Lumio's own Bluetooth is told by the lock's generation: see `isGen2`. */
const lockAbilities: ByBrand<'lock', readonly LockAbility[]> = {
  [Brand.plain]: ['bindsInBatches'],
  [Brand.yunding]: ['authorizesOffline', 'givesTempPasswordOffline', 'activatesPasswords', 'hasAdminPassword'],
  [Brand.guojia]: ['authorizesOffline', 'givesTempPasswordOffline', 'bindsInBatches'],
  [Brand.leqi]: ['hasVendorInfo', 'reportsAlarms', 'bindsInBatches'],
  [Brand.sciener]: [
    'authorizesOffline',
    'givesTempPasswordOffline',
    'deletesTempPasswords',
    'needsMiniProgram',
    'hasVendorInfo',
  ],
  [Brand.zhifang]: ['givesPasswordsForOnce', 'givesKeysToOccupants', 'tellsWhatFailed'],
  [Brand.marstech]: ['bindsInBatches'],
  [Brand.vooct]: ['knowsFaces', 'reportsAlarms'],
  [Brand.weiies]: [],
  [Brand.hbs]: [
    'authorizesOffline',
    'givesTempPasswordOffline',
    'extendsPasswords',
    'hasAdminPassword',
    'reportsAlarms',
  ],
  [Brand.adel]: ['authorizesOffline'],
  [Brand.sakura]: ['authorizesOffline', 'deletesTempPasswords', 'hasAdminPassword', 'reportsAlarms'],
  [Brand.nation]: ['authorizesOffline', 'hasAdminPassword', 'reportsAlarms'],
  [Brand.chidu]: ['authorizesOffline', 'deletesTempPasswords', 'reportsAlarms'],
  [Brand.ruiwei]: ['authorizesOffline'],
  [Brand.linghu]: ['authorizesOffline', 'givesTempPasswordOffline', 'opensFromAfar'],
  [Brand.lumio]: ['deletesTempPasswords', 'extendsPasswords', 'hasAdminPassword', 'reportsAlarms', 'bindsInBatches'],
}

export const lockCan = (brand: number | undefined, ability: LockAbility): boolean =>
  brand !== undefined && !!lockAbilities[brand]?.includes(ability)

export interface DeletionChannel {
  service: string
  write: string
  notify: string
}

/** Locks that no network reaches to delete a password: the phone writes the deletion to them, over this channel. */
const deletionChannels: Readonly<Record<number, DeletionChannel>> = {
  [Brand.zhifang]: {
    service: '0000AFF0-0000-1000-8000-00805F9B34FB',
    write: '0000AFF1-0000-1000-8000-00805F9B34FB',
    notify: '0000AFF2-0000-1000-8000-00805F9B34FB',
  },
}
export const deletionChannelOf = (brand: number): DeletionChannel | undefined => deletionChannels[brand]

/** "智房门锁无法在线删除密码": of those brands of which that is true. Empty where it is true of none. */
export function deletionWarning(brands: readonly number[]): string {
  const names = brands.filter(deletionChannelOf).map(brand => brandName('lock', brand))
  return names.length ? `${[...new Set(names)].join('、')}门锁无法在线删除密码` : ''
}
