import { FeeDirection } from '@/areas/bills/codes'
import type { Column } from '@/components/configured/columns'
import { turning, turnTo } from '@/components/form/turnTo'
import { update } from '@/core/copy'
import type { Day } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import { optionLists, payCycleText } from '@/core/options'
import { okReply } from '@/core/request'
import { getHousesPropertyFee, type WithSubject } from '../api'
import { AmountRule, PayCycle } from '../codes'
import { isDeposit, isPropertyFee, SERVICE_GROUP, type FeeSubject } from '../rules/subjects'
import {
  amountColumn,
  cycleColumn,
  directionColumn,
  payOnce,
  percentColumn,
  periodColumns,
  subjectColumn,
} from './columns'
import type { FeeEditor } from './editor'

// The editors for what houses and contracts charge besides the rent. A line keeps whatever else its record holds.

export interface OtherFeeLine extends WithSubject {
  feeSubjectTag?: string
  tag?: string
  feeSubjectLable?: string
  /** The id of the subject's group. */
  pId?: string
  /** Of a house's fee: the ids of the subject's group and of the subject. */
  id?: string[]
  type: number
  price?: Fen | null
  /** Of the rent, for `AmountRule.percentOfRent`. */
  percent?: number | null
  periodMonth?: number
  feeDirection?: number
  beginTime?: Day
  endTime?: Day
  /** A deposit, which is paid once. */
  unchangeable?: boolean
  /** Taken over from a framework contract; they go when the amount is changed. */
  discountType?: number
  discountValue?: number | ''
}

/** The subjects of this group are always paid once. */
const ONE_OFF_GROUP = 'ad529d66773648fe89ce063267b069b6'

const rules = [
  { id: AmountRule.fixed, name: '按固定金额' },
  { id: AmountRule.percentOfRent, name: '按租金百分比' },
  { id: AmountRule.automatic, name: '自动计算' },
]

const ruleColumn = (offered: number, own: Partial<Column<OtherFeeLine>> = {}): Column<OtherFeeLine> => ({
  prop: 'type',
  name: '计费方式',
  type: 'picker',
  options: rules.slice(0, offered),
  required: true,
  ...own,
})

const isPercent = ({ type }: OtherFeeLine) => type === AmountRule.percentOfRent
const paidHow = { name: '付款方式', message: '请选择付款方式' }

/** Stored lines may have a cycle that new ones aren't offered. */
const withOwnCycle = (offered: readonly { id: number; name: string }[], { periodMonth }: Partial<OtherFeeLine> = {}) =>
  !periodMonth || offered.some(({ id }) => id === periodMonth)
    ? offered
    : [...offered, { id: periodMonth, name: payCycleText(periodMonth) }]

function markDeposit(line: OtherFeeLine, subject: FeeSubject, terms?: Partial<OtherFeeLine>): void {
  payOnce(line, Boolean(line.unchangeable), isDeposit(subject), terms)
  line.unchangeable = isDeposit(subject)
}

/** The fees of a house, or of one of its rent schemes. */
export function houseFeeEditor(): FeeEditor<OtherFeeLine> {
  const cycles = [PayCycle.withRent, 1, 2, 3, 6, 12, PayCycle.once].map(id => ({ id, name: payCycleText(id) }))
  return {
    route: 'pages/house/addExpenses',
    titles: ['添加其他费用', line => line.feeSubjectName ?? ''],
    addsSeveral: true,
    subjects: { withoutRent: true, unique: true },
    newLine: () => ({ periodMonth: PayCycle.withRent, type: AmountRule.fixed }),
    onSubject(line, subject) {
      line.id = subject.bigId ? [subject.bigId, subject.id] : [subject.id]
      markDeposit(line, subject)
    },
    columns: (line, context) => [
      subjectColumn(context),
      cycleColumn({
        ...paidHow,
        options: withOwnCycle(cycles, context.stored),
        disabled: line.unchangeable || isDeposit(context.subject),
      }),
      ruleColumn(2),
      isPercent(line)
        ? percentColumn()
        : amountColumn('price', { message: '请输入固定金额', getVal: ({ price }) => price || '' }),
    ],
  }
}

export interface ContractFeeOptions {
  /** The houses whose property fee can be computed. Without a list the form knows of none, and offers no such fee. */
  houseIdList?: readonly string[]
  /** The user says in which direction a fee goes. */
  withDirection?: boolean
  /** New fees are paid out. */
  ofOwner?: boolean
  /** Where the rent is shared with the owner: fees are fixed amounts and have a period, at first this one. */
  sharedPeriod?: { beginTime?: Day; endTime?: Day }
}

/** The fees of a contract with a tenant or an owner. */
export function contractFeeEditor(options: ContractFeeOptions = {}): FeeEditor<OtherFeeLine> {
  const { houseIdList, withDirection = false, ofOwner, sharedPeriod } = options
  const cycles = optionLists.checkIntPayData.filter(({ id }) => id !== PayCycle.withRent)
  /** Tenants pay deposits; an owner gets them. */
  const collectsDeposits = withDirection && !ofOwner
  const isComputable = (line: OtherFeeLine) => Boolean(houseIdList) && isPropertyFee(line)

  async function compute(line: OtherFeeLine) {
    if (line.type !== AmountRule.automatic || !isPropertyFee(line)) return
    const idList = (houseIdList ?? []).filter(Boolean)
    const price = idList.length ? (await okReply(getHousesPropertyFee({ idList })))?.data : 0
    if (line.type === AmountRule.automatic) line.price = price ?? 0
  }

  function dropDiscount(line: OtherFeeLine) {
    delete line.discountType
    delete line.discountValue
  }

  return {
    route: 'pages/contract/tenant/addExpenses',
    titles: ['添加其他费用', line => line.feeSubjectName ?? ''],
    subjects: { withoutRent: true, unique: true, isTaxed: !ofOwner },
    newLine: () => ({
      periodMonth: PayCycle.once,
      feeDirection: ofOwner ? FeeDirection.pay : FeeDirection.receive,
      type: AmountRule.fixed,
      price: 0,
      percent: null,
      ...sharedPeriod,
    }),
    onSubject(line, subject) {
      update(line, { feeSubjectTag: subject.tag, tag: subject.tag, feeSubjectLable: subject.parentLable })
      markDeposit(line, subject, collectsDeposits ? { feeDirection: FeeDirection.receive } : {})
      if (line.type === AmountRule.automatic && !isPropertyFee(line)) line.type = AmountRule.fixed
    },
    columns(line, context) {
      const isFixedToOnce = Boolean(line.unchangeable) || isDeposit(context.subject)
      const isAutomatic = line.type === AmountRule.automatic
      const isShare = isPercent(line)
      const isService = (line.feeSubjectLable || context.subject?.parentLable) === SERVICE_GROUP
      return [
        directionColumn({ isShow: withDirection, disabled: isFixedToOnce && collectsDeposits }),
        subjectColumn(context),
        cycleColumn({ ...paidHow, options: withOwnCycle(cycles, context.stored), disabled: isFixedToOnce }),
        ruleColumn(sharedPeriod ? 1 : isAutomatic || isComputable(line) ? 3 : 2, {
          cb(_, before) {
            const { price, percent } = line
            turnTo(line, before, line.type, isPercent(line) ? { price: 0, percent } : { price, percent: null })
            // An amount that was worked out stays where none was typed.
            if (!isPercent(line)) line.price ||= price
            return compute(line)
          },
        }),
        isShare
          ? percentColumn({ cb: dropDiscount })
          : amountColumn('price', {
              message: '请输入固定金额',
              required: !isAutomatic,
              cb() {
                dropDiscount(line)
                if (isAutomatic && isService) line.type = AmountRule.fixed
              },
            }),
        ...periodColumns<OtherFeeLine>(['beginTime', 'endTime'], { isShow: Boolean(sharedPeriod) }),
      ]
    },
  }
}

/** The fees of a plan of bills that is being reset. */
export function resetFeeEditor(): FeeEditor<OtherFeeLine> {
  const [once, ...monthly] = optionLists.costPayData
  const cycles = [once!, { id: PayCycle.withRent, name: payCycleText(PayCycle.withRent) }, ...monthly]
  return {
    route: 'pages/ownerContract/addExpenses',
    titles: ['添加其他费用', '修改费用信息'],
    checksBeforeAdding: true,
    subjects: { unique: true, saveText: '确定' },
    newLine: () => ({ type: AmountRule.fixed, feeDirection: FeeDirection.receive }),
    onSubject(line, subject, before) {
      payOnce(line, line.pId === ONE_OFF_GROUP, subject.bigId === ONE_OFF_GROUP)
      line.pId = subject.bigId
      const [was, is] = [isDeposit(before), isDeposit(subject)]
      if (was !== is) turnTo(line, was, is, { feeDirection: is ? FeeDirection.receive : line.feeDirection })
    },
    onSave(line, { subject, stored }) {
      if (isDeposit(subject)) line.feeDirection = FeeDirection.receive
      // What is computed for one subject is a mere amount for another.
      if (line.type === AmountRule.automatic && line.feeSubjectId !== stored?.feeSubjectId) line.type = AmountRule.fixed
    },
    columns: (line, context) => [
      directionColumn({ disabled: isDeposit(context.subject) }),
      subjectColumn(context, { check: id => (context.taken.includes(id) ? '当前费用科目已存在，不能重复添加' : '') }),
      cycleColumn({
        options: withOwnCycle((context.subject?.bigId ?? line.pId) === ONE_OFF_GROUP ? [once!] : cycles, line),
      }),
      ruleColumn(context.stored?.type === AmountRule.automatic ? 3 : 2, {
        cb: turning('type', { price: undefined, percent: undefined }),
      }),
      isPercent(line)
        ? percentColumn({ message: '请输入0-100之间的租金百分比' })
        : amountColumn('price', {
            // What was typed isn't computed any more.
            cb: () => line.type === AmountRule.automatic && (line.type = AmountRule.fixed),
          }),
    ],
  }
}
