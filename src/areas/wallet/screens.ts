import type { Criteria } from '@/components/filter/types'
import type { Fen } from '@/core/money'
import type { AliasTable } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { ReceivingWallet } from './api/accounts'
import type { BankCard } from './api/cards'
import type { WalletFlow } from './api/statements'
import type { CardPayee, Transfer, Withdrawal } from './api/transactions'
import type { Payer } from './rules/payment'

export const aliases = {
  'pages/wallet/addBankCardyee': { route: 'pages/wallet/addBankCard' },
  'pages/wallet/withdrawPreyee': { route: 'pages/wallet/withdrawPre' },
  'pages/wallet/withdrawyee': { route: 'pages/wallet/withdraw' },
  'pages/wallet/webView': { route: 'pages/plugin/webView', query: { isDirect: 1, isSecure: 1 } },
} as const satisfies AliasTable

/** The screen loads what it needs to know of the wallet. */
type OfWallet = { query: { id: string } }

declare module '@/core/navigation' {
  interface Screens {
    /** Either id names the wallet to show; `pathType` goes on to its withdrawal, `goSetPwd` to its trade password. */
    'pages/wallet/index': { query: { acceptOkId?: string; accountId?: string; pathType?: string; goSetPwd?: string } }
    // What these say about money never comes from an address, which anybody can send.
    'pages/wallet/imgQrCode': { input: { imgUrl: string; accountName?: string } }
    'pages/wallet/acceptOk': { input: { title: string; accountId: string; withdrawType?: number } }

    /** `accountId`: the wallets to begin with, between commas where they are several. */
    'pages/wallet/list': { query: { accountId?: string } }
    'pages/wallet/monthDetailList': { query: { date: string }; input: Criteria }
    'pages/wallet/detail': { query: { id: string } & FromMessage }
    'pages/wallet/otherInfo': { input: WalletFlow }

    /** With `accountId` a rejected opening is sent again. */
    'pages/wallet/openWallet': { query: { platform?: number; accountId?: string } }
    'pages/wallet/openWalletConfirm': {
      query: { id: string; phone?: string; fromType?: 'openWallet' | 'confirmPayInfo' }
      result: true
    }
    'pages/wallet/accountInfo': OfWallet
    'pages/wallet/modifyAlias': { query: { id: string; accountName?: string; platform?: number } }
    'pages/wallet/bindphone': OfWallet
    'pages/wallet/replace-phone': { query: { id: string; ownerPhone: string } }
    'pages/wallet/logout': OfWallet
    'pages/wallet/terminalList': OfWallet
    'pages/wallet/addTerminal': OfWallet

    'pages/wallet/bankCardList': OfWallet
    'pages/wallet/bankCardDetail': { query: { id: string; accountId: string } }
    'pages/wallet/addBankCard': { query: { id: string; isPublicAccount?: number }; result: true }

    'pages/wallet/rechargePre': OfWallet
    'pages/wallet/alipay': { query: { id: string; accountId: string }; input: { url: string; amountTotal?: Fen } }
    'pages/wallet/withdrawPre': OfWallet
    'pages/wallet/withdraw': {
      input: { payer: Payer; withdrawal: Withdrawal; card: BankCard; fee: Fen; isFree: boolean }
    }
    'pages/wallet/transferPre': OfWallet
    'pages/wallet/selectWallet': {
      query: { receiveAccountId?: string }
      input: readonly ReceivingWallet[]
      result: ReceivingWallet
    }
    'pages/wallet/transfer': { input: { payer: Payer; transfer: Transfer; receiver: ReceivingWallet } }
    'pages/wallet/transferPreyee': OfWallet
    'pages/wallet/transferyee': { input: { payer: Payer; payees: CardPayee[] } }

    /** The result says that the payment was made, or may have been. */
    'pages/mine/confirmPayment': { input: { traceId: string }; result: true }
    'pages/mine/walletScanAuth': { input: { traceId: string } }
  }
  interface Aliases {
    wallet: typeof aliases
  }
}
