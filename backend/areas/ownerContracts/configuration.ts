import { on, type Configuration } from '../../core/companySettings'

export const configuration: Configuration = {
  decisions: { OWNER_CONTRACT_EXPIRE_SOON_REMIND: on(60) },
}
