/*
 * Defines what each role may do and see: a set of marks, a display name and whether its holder
 * sees the whole company's records. Whole areas come from `marksOf`, while stewards and letting
 * agents also have marks picked one by one. An employee stores just the key of a role, and the
 * session code looks the role up by it. For sign-in, menuTreeOf turns the marks into a tree of
 * fixed depth: a root, one child, and a leaf for each mark.
 */
import type { Mark } from '@/core/marks'
import type { MenuNode } from '@/core/session'
import { marksOf, rights, type RightArea } from './rights'

export interface Role {
  name: string
  /**
   * Read-only because everybody with the role shares this one set: a change to it would change the
   * rights of them all.
   */
  marks: ReadonlySet<Mark>
  /** Sees the records of the whole company, not only their own. */
  seesAll: boolean
}

/**
 * Object.keys is typed as string[], hence the cast. An area added to `rights` lands here, and so
 * with the administrator, without further edits.
 */
const allRights = Object.keys(rights) as RightArea[]
/**
 * Leaves twelve of the nineteen areas in the basic edition. An area that is not named here is
 * included, so a new one has to be added if it should stay out.
 */
const notInBasicEdition = new Set<RightArea>([
  'wallet',
  'inspections',
  'locks',
  'meters',
  'marketing',
  'goods',
  'devices',
])
const inBasicEdition = (area: RightArea) => !notInBasicEdition.has(area)

/**
 * The generated marks at the end are 2 kinds × 3 codes, six in all, such as
 * `mk_workorder_universal_wc`.
 */
const stewardMarks: Mark[] = [
  'mk_address_book_emp_info',
  'mk_bulletin',
  'mk_sys_problem_tjfk',

  'mk_house_decentralized',
  'mk_house_centralized',
  'mk_house_index_gjjl',
  'mk_house_centralized_gjjl',
  'mk_house_vacantSearch',
  'mk_house_vacantSearch_ck',

  'mk_contract_renter',
  'mk_contract_tenant_ck',
  'mk_contract_tenant_yl',
  'mk_contract_tenant_zkdh',

  'mk_house_check_in',
  'mk_house_chec_in_ck',
  'mk_house_chec_in_ckrzrdh',
  'mk_house_chec_in_yqpj',

  'mk_smartdevice_doorlock',
  'mk_smartDevices_doorLoc_ck',
  'mk_smartDevices_doorLoc_hqlsmm',

  'mk_inspection_index',
  'mk_inspection_record',
  'mk_inspection_record_fsxjjj',
  'mk_inspection_task',

  'mk_workorder_repair',
  'mk_workorder_repair_ck',
  'mk_workorder_repair_bjgd',
  'mk_workorder_repair_wc',
  'mk_workorder_repair_cd',
  'mk_workorder_repair_ckbxrdh',

  'mk_workorder_clean',
  'mk_workorder_clean_ck',
  'mk_workorder_clean_bjgd',
  'mk_workorder_clean_wc',
  'mk_workorder_clean_cd',
  'mk_workorder_clean_cksqrdh',

  'mk_workorder_complaint',
  'mk_workorder_complaint_ck',
  'mk_workorder_complaint_wc',

  ...(['distribution', 'universal'] as const).flatMap(kind =>
    (['', '_ck', '_wc'] as const).map(code => `mk_workorder_${kind}${code}` as const),
  ),
]

/** Lets rooms from the first call to the first payment, but deletes nothing. */
const lettingMarks: Mark[] = [
  ...marksOf(['clues', 'reservations', 'tenantContracts', 'checkIns']).filter(mark => !mark.endsWith('_sc')),
  'mk_address_book_emp_info',
  'mk_bulletin',

  'mk_house_decentralized',
  'mk_house_centralized',
  'mk_house_index_gjjl',
  'mk_house_centralized_gjjl',
  'mk_house_vacantSearch',
  'mk_house_vacantSearch_ck',

  'mk_house_index_fydjxg',
  'mk_house_centralized_fydjxg',

  'mk_fin_bill',
  'mk_fin_bill_detail',
  'mk_finance_bill_sk',
  'mk_finance_bill_czkk',
  'mk_finance_bill_bjzd',
  'mk_finance_bill_zf',
  'mk_finance_bill_flow_zf',
  'mk_finance_bill_scskewm',
  'mk_finance_bill_cszd',
  'mk_finance_bill_gjjl',
  'mk_finance_bill_ksj',
  'mk_fin_bill_flow',
  'mk_finance_bill_flow_ck',
  'mk_fin_reimbursement',
  'mk_fin_reimbursement_ck',
  'mk_fin_reimbursement_cxsqbx',

  ...(['repair', 'clean', 'distribution', 'universal'] as const).flatMap(kind =>
    (['', '_ck', '_bjgd', '_pd', '_ysgd', '_qxgd'] as const).map(code => `mk_workorder_${kind}${code}` as const),
  ),
]

/**
 * `satisfies` checks the entries against Role but keeps their exact keys, from which RoleId is
 * drawn. Both administrators show the same name, so tell them apart by key. In the letting marks
 * the `_sc` filter covers just the areas taken whole, not the marks listed singly.
 */
export const roles = {
  administrator: { name: '管理员', marks: new Set(marksOf(allRights)), seesAll: true },
  /** An administrator whose company has booked the basic edition. */
  basicAdministrator: {
    name: '管理员',
    marks: new Set(marksOf(allRights.filter(inBasicEdition))),
    seesAll: true,
  },
  accountant: {
    name: '财务',
    marks: new Set<Mark>([
      ...marksOf(['bills', 'payments', 'wallet', 'tenantContracts', 'ownerContracts', 'accounts']),
      'mk_house_decentralized',
      'mk_house_centralized',
    ]),
    seesAll: true,
  },
  lettingAgent: {
    name: '租赁顾问',
    marks: new Set(lettingMarks),
    seesAll: true,
  },
  steward: {
    name: '管家',
    marks: new Set(stewardMarks),
    seesAll: false,
  },
} satisfies Record<string, Role>

export type RoleId = keyof typeof roles

/** The rights as sign-in hands them out. */
export const menuTreeOf = (role: Role): MenuNode => ({
  children: [{ children: Array.from(role.marks, mark => ({ mark })) }],
})
