import { on, type Configuration } from '../../core/companySettings'

export const configuration: Configuration = {
  decisions: {
    RENTER_CONTRACT_EXPIRE_SOON_REMIND: on(30),
    CONTRACT_BREAK_ALLOW_HANDLE_BILL: on([1, 2, 3]),
    RENTER_BREAK_IS_ALLOW_EDIT_BILL: on({ feeAdd: '1', feeDelete: '1' }),
    RENTER_ADD_IS_ALLOW_EDIT_BILL: on({ feeAdd: '1', feeDelete: '1' }),
    RENTER_OWNER_CONTRACT_AUTO_POPUP_SIGN: on([1, 2]),
  },
}
