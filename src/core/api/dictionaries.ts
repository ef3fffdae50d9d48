/*
 * Asks for dictionary entries by parent id or by `lable`. One parent answers bare entries, several
 * pair each `pid` with its `eleList`, and the others answer groups that hold their entries in
 * `metaList`.
 */
import { get, post, type IdName } from '@/core/endpoint'

export interface DictEntry extends IdName {
  tag?: string
}

export interface DictGroup {
  id: string
  name: string
  /**
   * The requests use this spelling too, so it can't be corrected here alone.
   */
  lable: string
  metaList: (DictEntry & { feeSubjectTag?: string })[]
}

export const listEnableDict = get<{ pid: string }, DictEntry[]>('/basic/dictionary/list_enable_dict_by_pid?pid')
export const listEnableDictByPids = post<{ idList: string[] }, { pid: string; eleList: DictEntry[] }[]>(
  '/basic/dictionary/list_enable_dict_by_pids',
)
export const listEnableDictByLable = get<
  {
    /** Fee subjects by group, or goods by kind. */
    lable: 'FEESUBJECT' | 'ITEMCONFIGURATION'
  },
  DictGroup[]
>('/basic/dictionary/list_enable_dict_by_lable?lable')
export const dictionaryListDict = post<{ lableList: string[]; onlyEnable?: 1 }, DictGroup[]>(
  '/basic/dictionary/list_dict',
)

export const listFeeSubjectWithoutRentalFee = get<void, DictGroup[]>(
  '/basic/dictionary/list_fee_subject_without_rental_fee',
)
