import type { Envelope, Page } from '@/core/endpoint'
import { ContractModel } from '@/areas/tenantContracts/codes'
import type { HouseEntry, HouseSearch } from '../api/houses'
import type { ContractHouseEntry } from '../api/links'
import type { ChooseType } from '../codes'
import { SearchPurpose } from '../codes'

export type FoundHouse = HouseEntry & Partial<ContractHouseEntry>

export type ChosenHouse =
  (FoundHouse & { chooseType: typeof ChooseType.picked }) | { chooseType: typeof ChooseType.typed; fullAddress: string }

export interface HouseSearchOptions {
  /** What the search begins with: the present address. */
  keyWord?: string
  title?: string
  placeholder?: string
  /** 0 also takes a typed address; otherwise a row must be picked. */
  houseOnOff?: number
  /** A `SearchPurpose`. */
  useBiz?: number
  /** In place of the search for houses: `searchContracts`, `searchContractHouses`, or a request of one's own. */
  getList?: (query: HouseSearch) => Promise<Envelope<FoundHouse[] | Page<FoundHouse>>>
  size?: number
  relationType?: number
  /** Searches within this house, and so also without a keyword. */
  houseId?: string
  isDataPermission?: boolean
  /** The rows are contracts, which are mostly looked for by their customer. */
  findsPeople?: boolean
  /** The rows are framework contracts. */
  isSelectContract?: boolean
  /** Lets the user say which field the keyword is for. */
  showFuzzyQueryType?: boolean
  /** Of all places in a row where the keyword stands, only the first stands out. */
  marksFirst?: boolean
  /** False leaves tenants and reservations out of the rows. */
  showUser?: boolean
  /** Greys the row, and says why unless the row tells. With `refuses` it can't be picked. */
  warning?: (row: FoundHouse) => { text: string; refuses?: boolean } | undefined
  emptyTips?: string
  /** Under the empty result, where a typed address is taken. */
  freeTips?: string
  /** The words of a button under the empty result. */
  addTips?: string
  /** What the address is called when none was found: "合同", "预定", "保洁"; empty where it has no name. */
  addressOf?: string
  /** What the user is to pick among the rows. */
  rowName?: string
}

export const withoutBlanks = (text: string) => text.replace(/\s+/g, '')

/** What is searched for. "John Smith" is found only with his blank. */
export const keywordOf = (text: string, { findsPeople }: Pick<HouseSearchOptions, 'findsPeople'>) =>
  findsPeople && /^[a-z\s.'-]+$/i.test(text) ? text.trim() : withoutBlanks(text)

export function houseQuery(options: HouseSearchOptions, fuzzyKeyword: string, fuzzyQueryType = 0): HouseSearch {
  const { useBiz = SearchPurpose.tenantContract, size = 20, relationType, houseId, isDataPermission } = options
  return {
    fuzzyKeyword,
    current: 1,
    size,
    ...(options.isSelectContract ? { modelType: ContractModel.framework } : { useBiz }),
    fuzzyQueryType: options.showFuzzyQueryType ? fuzzyQueryType : undefined,
    relationType,
    houseId: houseId || undefined,
    isDataPermission: isDataPermission ? 1 : undefined,
  }
}

/** Why the typed text can't stand as the address; undefined when it can. */
export function typedRefusal(
  { houseOnOff = 1, isSelectContract, addressOf = '合同', rowName = '房源' }: HouseSearchOptions,
  hasRows: boolean,
): string | undefined {
  if (houseOnOff === 0) return undefined
  if (isSelectContract)
    return hasRows ? '请在检索结果中选择相应合同信息' : '请完善合同信息:在合同信息框内输入地址并在检索结果中选择'
  if (hasRows) return `请在检索结果中选择相应${rowName}`
  if (!addressOf) return '请在地址框内输入地址并在检索结果中选择'
  return `请完善${addressOf}地址:在${addressOf}地址框内输入地址并在检索结果中选择`
}
