import { isSharedGateway } from '@/core/edition'
import { apiChange, apiGet, apiPost, isOk, type Envelope, type Page, type PageQuery } from '@/core/request'
import type { Employee } from '@/core/session'

const part = encodeURIComponent

export interface IdName {
  id: string
  name: string
}

// The signed-in employee

/** `marker` "isNotJump" asks without being sent to the maintenance screen. */
export const fetchEmployeeInfo = (deviceId: string, marker?: 'isNotJump') =>
  apiPost<Employee>(`/basic/employee/me${marker ? `?${marker}=1` : ''}`, { deviceId }, { fresh: marker !== undefined })

// Departments and employees

export interface Department extends IdName {
  pid: string
  /** 1 for the top one. */
  level: number
  /** 0 when disabled. */
  isEnable: number
  children: Department[]
}

export interface EmployeeEntry extends IdName {
  phone?: string
}

export interface EmployeeRow extends IdName {
  phone: string
  roleName: string
  deptName: string
}

export interface EmployeeWithDepartments extends IdName {
  phone: string
  gender?: number
  /** The account is disabled. */
  isLocked?: boolean
  empDeptList: { isMainDept: number; deptId: string; deptName: string }[]
}

export interface EmployeePayee extends IdName {
  phone: string
  idType?: number
  idCardNo?: string
  payeePaymentType?: number
  payeeBankAccountType?: number
  payeePaymentNo?: string
  payeeBank?: string
  payeeSubBank?: string
}

export interface EmployeeQuery extends PageQuery {
  fuzzyKeyword?: string
  resMark?: string
}

/** The top department, as far as the marks let the user see. */
export const getDeptTree = (query: { resMarkList?: string[] } = {}) =>
  apiPost<Department>('/basic/get_dept_tree', query)
export const getEmployeeList = (query: { deptId?: string; resMarkList?: string[]; keyword?: string }) =>
  apiPost<EmployeeEntry[]>('/basic/get_employee_list', query)
export const getSimpleEmpList = (query: EmployeeQuery) =>
  apiPost<Page<EmployeeRow>>('/basic/employee/page_list_simple_emp', query)
export const listEmpByDeptIds = (query: EmployeeQuery & { idList: string[] }) =>
  apiPost<Page<EmployeeRow>>('/basic/employee/page_simple_by_dept_ids', query)
export const listEmpExtendInfo = (query: EmployeeQuery & { matchType?: number; isLocked?: number }) =>
  apiPost<Page<EmployeeWithDepartments>>('/basic/employee/list_emp_extend_info', query)
/** An employee with the account that money is paid to. */
export const employeeViewInfo = (id: string) => apiPost<EmployeePayee>('/basic/employee_view_info', { id })
export const listStoreDept = () => apiGet<IdName[]>('/basic/list_store_dept')

// Places

export interface City extends IdName {
  lat: number
  lng: number
  /** 1 when the company works there. */
  isTenantAuth?: number
}

export interface SubwayLine extends IdName {
  stationList: (IdName & { lat: number; lng: number })[]
}

export interface Province {
  name: string
  childList: { name: string }[]
}

export interface NewCommunity {
  name: string
  address: string
  cityId: string
  areaId: string
  townId: string
  lat: number
  lng: number
  /** 2: placed on the map. */
  coordinateSource: number
}

/** The cities that the company works in. */
export const getCityList = () => apiGet<City[]>('/basic/tenant_city/list')
export const getAreaListByCityId = (cityId: string) =>
  apiGet<IdName[]>(`/basic/region/list_area_by_city_id/${part(cityId)}`)
export const getTownListByAreaId = (areaId: string) =>
  apiGet<IdName[]>(`/basic/region/list_town_by_area_id/${part(areaId)}`)
export const getSubwayListByCityId = (cityId: string) =>
  apiGet<SubwayLine[]>(`/basic/region/list_subway_by_city_id/${part(cityId)}`)
export const searchCity = (text: string) => apiGet<IdName[]>(`/basic/isc/region/search_city/${part(text)}`)
export const listCityGroupPy = (keyword: string) => apiPost<IdName[]>('/basic/isc/list_city_group_py', { keyword })
/** The platform's city of a name that the map gives. */
export const locationCity = (name: string) => apiPost<City>('/basic/location_city', { name })
export const listAllProvinceCity = () => apiPost<Province[]>('/basic/list_all_province_city')
export const listProvinceCity = (query: object = {}) =>
  apiPost<Province[]>('/app2b/contract_pub/list_province_city', query)
export const listNationName = () => apiPost<{ name: string }[]>('/basic/list_nation_name')
/** Answers the new community's id. */
export const insertCommunity = (community: NewCommunity) => apiChange<string>('/app2b/insert_community', community)

// Dictionaries, goods and fee subjects

export interface DictEntry extends IdName {
  tag?: string
}

export interface DictGroup {
  id: string
  name: string
  lable: string
  metaList: (DictEntry & { feeSubjectTag?: string })[]
}

export interface DictOption {
  label: string
  value: string
}

export const listEnableDict = (pid: string) =>
  apiGet<DictEntry[]>(`/basic/dictionary/list_enable_dict_by_pid?pid=${part(pid)}`)
export const listEnableDictByPids = (idList: string[]) =>
  apiPost<{ pid: string; eleList: DictEntry[] }[]>('/basic/dictionary/list_enable_dict_by_pids', { idList })
export const listEnableDictByLable = (lable: 'FEESUBJECT' | 'ITEMCONFIGURATION') =>
  apiGet<DictGroup[]>(`/basic/dictionary/list_enable_dict_by_lable?lable=${lable}`)
export const dictionaryListDict = (query: object) => apiPost<DictEntry[]>('/basic/dictionary/list_dict', query)
/** Fee subjects by group. */
export const getCostType = () => listEnableDictByLable('FEESUBJECT')
/** Goods by kind. */
export const getGoodsType = () => listEnableDictByLable('ITEMCONFIGURATION')
export const listFeeSubjectWithoutRentalFee = () =>
  apiGet<DictGroup[]>('/basic/dictionary/list_fee_subject_without_rental_fee')

/** A dictionary as a picker's options; none when it can't be had. */
export async function getDictOptions(pid: string, withAll = false): Promise<DictOption[]> {
  const reply = await listEnableDict(pid)
  if (!isOk(reply)) return []
  const options = (reply.data ?? []).map(({ id, name }) => ({ label: name, value: id }))
  return withAll ? [{ label: '全部', value: '' }, ...options] : options
}

// What the company has configured

export interface FieldRule {
  isShow?: number
  required?: number
  default?: unknown
  list?: unknown[]
  [name: string]: unknown
}

export interface FieldConfiguration {
  /** May be empty or missing: the form's own rules hold then. */
  fieldsObj?: Record<string, FieldRule | undefined>
  customFieldConfigs?: Record<string, unknown>[]
}

export interface DecisionQuery {
  bizPoint: string
  mark: string
  module: string
  deptId?: string
  empId?: string
}

export interface Decision {
  /** 0 off. */
  onOff: number | null
  /** A figure, or the rule's settings as JSON text. */
  value: string | number | null
}

export const configGet = (query: { moduleMark: string; deptId: string; features?: 'default' | 'subject' }) =>
  apiPost<FieldConfiguration>('/bizconfig/module_field_config/get', { features: 'default', ...query })
/** `data` is missing where nothing was decided. */
export const getBizDecision = (query: DecisionQuery) =>
  apiPost<Decision | undefined>('/bizconfig/decision/get_biz_decision', query)
/** 1 when the back end makes the numbers of this mark itself. */
export const bizNumberConfigVerifyIsOn = (query: { deptId: string; mark: string }) =>
  apiPost<number>('/bizconfig/biz_number_config_verify_is_on', query)
export const isSmsConfigEnabledByMark = (tempMark: string) =>
  apiPost<{ isOpen: boolean }>('/message/sms_config_switch/is_sms_config_enabled_by_mark', { tempMark })

// What the user has configured

export interface UserAppConfig {
  id?: string
  /** JSON text of the tab bar's items. */
  bottomNavBar: string
}

export interface ListPreference {
  mark: string
  value: string
}

export const getUserAppConfig = () => apiPost<UserAppConfig>('/bizconfig/user_app_config/get', { current: 1, size: 10 })
export const addUserAppConfig = (config: UserAppConfig) => apiChange('/bizconfig/user_app_config/add', config)
export const updateUserAppConfig = (config: UserAppConfig) => apiChange('/bizconfig/user_app_config/edit', config)
export const getUserPreferenceConfig = (mark: string) =>
  apiPost<ListPreference>('/bizconfig/get_user_preference_config', { mark })
export const saveUserPreferenceConfig = (preference: ListPreference) =>
  apiChange('/bizconfig/save_user_preference_config', preference)
export const getBizListSortConfig = (mark: string) =>
  apiPost<ListPreference>('/bizconfig/get_biz_list_sort_config', { mark })
export const saveBizListSortConfig = (preference: ListPreference) =>
  apiChange('/bizconfig/save_biz_list_sort_config', preference)

/** 1 while a one-time tip is still to be shown. */
export const checkBizTipsRead = (key: string) => apiPost<number>('/bizconfig/check_biz_tips_read', { str: key })
export const bizTipsReadAdd = (key: string) => apiChange('/bizconfig/biz_tips_read_add', { str: key })

// Rights on single records

/** 1 when the user may change what belongs to this employee and department. */
export const checkDataPermission = (query: { resMark: string; resEmpId: string; resDeptId: string }) =>
  apiPost<number>('/basic/sec/permission/check_data_permission', query)

// Files and pictures

export interface FileRecord {
  id: string
  /** The link; private files need a signed one. */
  origin: string
  fileExt?: string
  fileOriginName?: string
  bizId?: string
  bizType?: number
  subBizType?: number
  orderIndex?: number
}

export const getOssUrl = (query: { url: string; validSeconds: number }) => apiPost<string>('/oss/get_oss_url', query)
/** Signed links by the links asked for. */
export const getBatchOssUrl = (query: { urlList: string[]; validSeconds: number }) =>
  apiPost<Record<string, string>>('/oss/get_batch_oss_url', query)
export const removePic = (id: string) => apiGet(`/oss/file_remove?id=${part(id)}`, undefined, { change: true })
export const updatePic = (file: Partial<FileRecord> & { id: string }) => apiChange('/oss/file_update', file)

export const identityCardOcr = (imgUrl: string) =>
  apiPost<{ name: string; idNo: string; addr: string }>('/basic/identity_card_ocr', { imgUrl }, { silent: true })
export const enterpriseLicenseOcr = (imgUrl: string) =>
  apiPost<{ enterpriseName: string; legalPerson: string; regNum: string }>(
    '/basic/enterprise_license_ocr',
    { imgUrl },
    { silent: true },
  )
export const bankInfoOcr = (imgUrl: string) =>
  apiPost<{ cardNum: string; bankName: string }>('/basic/bank_info_ocr', { imgUrl }, { silent: true })
export const generateQrCode = (content: object) => apiPost<string>('/basic/extension/generate_qr_code', content)

// Checks by the back end

export interface IdCardCheck {
  /** 1 for a valid number. */
  isTrue: number
  gender: number
  nation: string
  province: string
  city: string
  birthday: string
}

export const verifyIdCardNo = (number: string) =>
  apiPost<IdCardCheck>('/basic/verification/identity_card_no', { str: number })
/** Empty when no bank knows the card. */
export const getBankName = (cardNo: string) => apiGet<string>(`/basic/common/get_bank_name?no=${part(cardNo)}`)
/** Words that published texts must not hold; only the shared service knows them. */
export const checkSensitiveWords = (
  text: string,
): Promise<Envelope<{ isFound: number; sensitiveWordList: string[] }>> =>
  isSharedGateway()
    ? apiPost('/basic/isc/common/check_sensitive_words', { str: text, isExtractWords: 1 })
    : Promise.resolve({ code: 200, data: { isFound: 0, sensitiveWordList: [] } })
