import { Brand, type ByBrand } from '@/areas/devices/rules/brands'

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
  /** Its keys can be deleted only from beside it, over Bluetooth. */
  | 'deletesAtTheDoor'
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
  [Brand.zhifang]: ['givesPasswordsForOnce', 'givesKeysToOccupants', 'deletesAtTheDoor'],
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
