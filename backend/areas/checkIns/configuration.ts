import { on, type Configuration } from '../../core/companySettings'

export const configuration: Configuration = {
  decisions: { HOUSE_CHECKIN_QUIT_ALLOW_UPDATE_BILL: on({ feeAdd: '1', feeDelete: '1' }) },
}
