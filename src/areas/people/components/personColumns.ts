/*
 * Builds the columns with which forms show and edit a person's details, refund account and tags,
 * following the company's settings for them. The hooks are handed the person being edited and
 * write straight into that object. For the account number their order matters: `focus` notes the
 * number that is there, `cb` marks it as typed, and `blur` looks up the bank only after such a
 * mark. The marks live in one set for the whole module, apart from the person's own data.
 */
import { configured, type Column } from '@/components/configured/columns'
import { turning } from '@/components/form/turnTo'
import { useDictOptions } from '@/components/form/useDictOptions'
import { pickSeveral } from '@/components/pickers/pick'
import { storedText } from '@/components/pickers/stored'
import { update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { dictionary } from '@/core/dictionaries'
import { toast, withLoading } from '@/core/feedback'
import { isLocked, isRequired, isShown, type FieldSetting } from '@/core/fieldConfig'
import { isGoodPhone } from '@/core/phone'
import { okReply } from '@/core/request'
import { listCustomerLable, type PersonDetails } from '../api/customers'
import { AccountKind, MaritalStatus } from '../codes'
import { isPlainEmail, type PersonSettings } from '../rules/details'
import { payeeLayouts, type PayeeLayout } from '../rules/payee'
import { outdatedKind, settleKind, turnAccount } from '../flows/enteredKinds'
import { enterBank, enterNumber, followNumber, leavesBranch } from '../flows/typedBank'
import { accountKinds, cardKinds, ethnicGroups, maritalStatuses, professionList, relationList } from '../rules/options'

// The rows about a person that several forms have, as the company has set them.

/** Locked to its default, a picker still opens and offers that one. */
export const configuredPicker = (setting: FieldSetting | undefined) =>
  ({ ...configured(setting), type: 'picker', allowEdit: true }) as const

/** Only pickers are locked to a default. */
export const configuredInput = (setting: FieldSetting | undefined) => ({ ...configured(setting), disabled: false })

/** Everything besides name, phone, certificate and account. */
export function useDetailColumns(
  takesPhone: (phone: string) => boolean = isGoodPhone,
  wrongPhone = '手机号码格式不正确',
) {
  // `educations.value` is read when the columns are built, `hobbies.value` only when the hobby row
  // is drawn or tapped. Columns have to be built again to take up a later list of educations.
  const educations = useDictOptions(dictionary.education)
  const hobbies = useDictOptions(dictionary.hobby)

  // The person keeps only ids. If the picker returns nothing, the hobbies stay as they are; an
  // empty pick is still an array, hence truthy, and clears them.
  async function chooseHobbies(person: PersonDetails) {
    const list = hobbies.value.map(({ label, value }) => ({ id: value, name: label }))
    const picked = await pickSeveral({ title: '选择爱好', list, checkIdList: person.interest })
    if (picked) person.interest = picked.map(({ id }) => id)
  }
  // Labels come in the order of the dictionary, not of picking, and ids it doesn't have drop out.
  // If no label is left, `storedText` gets the first id and whether the dictionary has any
  // entries.
  const hobbyText = ({ interest }: PersonDetails) =>
    hobbies.value.flatMap(({ label, value }) => (interest?.includes(value) ? label : [])).join('/') ||
    storedText(interest?.[0], hobbies.value.length > 0)

  // `takesAnyNumber` only widens what can be typed as the emergency phone, to 20 characters with
  // separators. Whether the number is accepted is still up to `takesPhone`, so the two have to be
  // chosen together.
  return (settings: PersonSettings, takesAnyNumber = false): Column<PersonDetails>[] => [
    {
      ...configuredInput(settings.birthday),
      prop: 'birthday',
      name: '出生日期',
      type: 'date',
      placeholder: '请选择出生日期',
      start: '1900-01-01',
      end: getNowDay(),
    },
    { ...configuredInput(settings.nation), prop: 'nation', name: '籍贯', type: 'cityPicker' },
    {
      ...configuredInput(settings.email),
      prop: 'email',
      name: '邮箱',
      maxlength: 32,
      placeholder: '请输入邮箱',
      // A check returns the text of its complaint, and '' when the value will do.
      check: text => (isPlainEmail(text) ? '' : '邮箱格式不正确!'),
    },
    {
      ...configuredInput(settings.postalAddress),
      prop: 'postalAddress',
      name: '联系地址',
      maxlength: 100,
      placeholder: '请输入联系地址',
    },
    {
      ...configuredPicker(settings.educationId),
      prop: 'educationId',
      name: '学历',
      options: educations.value,
      placeholder: '请选择学历',
    },
    {
      ...configuredInput(settings.interest),
      prop: 'interest',
      name: '爱好',
      type: 'link',
      placeholder: '请选择爱好',
      text: hobbyText,
      click: chooseHobbies,
    },
    {
      ...configuredPicker(settings.ethnicType),
      prop: 'nationality',
      name: '民族',
      options: ethnicGroups,
      placeholder: '请选择民族',
    },
    { ...configuredInput(settings.domicileAddress), prop: 'domicileAddress', name: '户籍地址' },
    {
      ...configuredPicker(settings.maritalStatus),
      prop: 'maritalStatus',
      name: '婚姻状况',
      options: maritalStatuses,
      cb: turning('maritalStatus', { maritalDate: undefined }),
    },
    {
      ...configuredInput(settings.maritalDate),
      prop: 'maritalDate',
      name: '结婚日期',
      type: 'date',
      start: '1900-01-01',
      end: getNowDay(),
      // Compared with the code itself, since `divorced` is 2 and would pass a test for truth.
      isShow: ({ maritalStatus }) => maritalStatus === MaritalStatus.married,
    },
    { ...configuredPicker(settings.profession), prop: 'profession', name: '职业', options: professionList },
    { ...configuredInput(settings.employer), prop: 'employer', name: '工作单位', maxlength: 30 },
    { ...configuredInput(settings.employerAddress), prop: 'employerAddress', name: '工作地点', maxlength: 200 },
    { ...configuredInput(settings.businessLicenseNumber), prop: 'businessLicenseNumber', name: '单位营业执照号' },
    { ...configuredPicker(settings.emergencyType), prop: 'emergencyType', name: '与租户关系', options: relationList },
    { ...configuredInput(settings.emergencyInfo), prop: 'emergencyName', name: '紧急联系人姓名', maxlength: 20 },
    {
      ...configuredInput(settings.emergencyInfo),
      prop: 'emergencyPhone',
      name: '紧急联系人电话',
      type: 'phone',
      maxlength: takesAnyNumber ? 20 : 11,
      allowPhoneSeparators: takesAnyNumber,
      check: phone => (takesPhone(phone) ? '' : wrongPhone),
    },
  ]
}

const isCard = ({ paymentType }: PersonDetails) => paymentType === AccountKind.bankCard

/**
 * Lets the flows that are written for payees work on a person's own account, with the holder's
 * name taken from `name`.
 */
const ownAccount: PayeeLayout = {
  keys: { name: 'name', ...payeeLayouts.account.keys },
  unknownCard: '银行卡输入有误',
}

/** Those whose number was typed. Whoever only passes through the row leaves the one on record as it is. */
const typed = new WeakSet<PersonDetails>()

/** Where refunds go. `setting` is that of the account's kind. */
export function accountColumns(setting: FieldSetting | undefined, kindName = '账号类型'): Column<PersonDetails>[] {
  // The setting of the kind steers the rows after it too: the number and the card kind are
  // required along with it, while bank and branch are only hidden with it.
  const required = isRequired(setting)
  // For the rows that make sense for a bank card alone. The number's row leaves out `isCard`,
  // because other kinds of account have a number as well.
  const isShow = (person: PersonDetails) => isShown(setting) && isCard(person)
  return [
    {
      ...configuredPicker(setting),
      prop: 'paymentType',
      name: kindName,
      options: accountKinds,
      order: 0,
      cb(person, before) {
        // By now `person.paymentType` holds the new kind and `before` the old one. A first choice
        // has no old one, so the account already on record is not turned.
        if (before) turnAccount(person, ownAccount, before, person.paymentType)
        enterNumber(person, ownAccount)
        // The number may have been typed before its kind was put right, or left before its bank had come.
        return followNumber(person, ownAccount)
      },
    },
    {
      prop: 'bankAccountType',
      name: '银行卡类型',
      type: 'picker',
      options: cardKinds,
      required,
      isShow,
      disabled: isLocked(setting),
      allowEdit: true,
    },
    {
      prop: 'paymentNo',
      name: '收款账号',
      placeholder: '请输入收款账号',
      required,
      isShow: isShown(setting),
      // A number typed before any kind was chosen is taken for a bank card. The codes start at 1,
      // so `||=` never replaces a kind that was chosen.
      cb(person) {
        person.paymentType ||= AccountKind.bankCard
        settleKind(person, 'paymentType')
        typed.add(person)
      },
      // The number's own text is ignored; a complaint shown at this row is about `paymentType`,
      // the field that `cb` settles.
      check: (_, person) => outdatedKind(person, 'paymentType'),
      focus: person => enterNumber(person, ownAccount),
      // `delete` is true only if the person was in the set, so it asks and resets at once: a
      // second `blur` without typing does nothing. The set goes by identity, so `cb` and `blur`
      // must get the same object, not a raw one and then its reactive proxy.
      blur: person => typed.delete(person) && followNumber(person, ownAccount),
    },
    {
      prop: 'bank',
      name: '所属银行',
      placeholder: '请输入收款银行',
      isShow,
      // The old bank has to be handed over on entering, because on `blur` the person holds only
      // the new one. Judging the branch on leaving spares it while the name is half typed.
      focus: ({ bank }) => enterBank(bank),
      blur: person => leavesBranch(person.bank, person.subBank) && update(person, { subBank: '' }),
    },
    { prop: 'subBank', name: '所属银行支行名称', placeholder: '请输入收款银行支行名称', isShow },
  ]
}

type Tagged = { customerLableList?: string[] }

/**
 * Tags are stored by name but picked by id, so names are turned into ids for the picker and back
 * afterwards. With VIP and 旧 chosen and only VIP and 新 on offer, picking both gives 旧, VIP, 新.
 */
async function chooseTags(person: Tagged) {
  const list = (await withLoading(okReply(listCustomerLable())))?.data
  // Without data there is nothing to choose from. An empty list is an answer, though, and gets a
  // hint where tags are added.
  if (!list) return
  if (!list.length) return toast('未检索到客户标签，请前往「PC端-会员-客户标签」中添加')
  const { customerLableList: chosen = [] } = person
  const checkIdList = list.filter(({ name }) => chosen.includes(name)).map(({ id }) => id)
  const picked = await pickSeveral({ title: '选择客户标签', list, checkIdList })
  // A tag that the company no longer offers stays with the customer.
  const others = chosen.filter(tag => !list.some(({ name }) => name === tag))
  // Picking none still leaves the tags in `others`; a picker that returns nothing changes nothing.
  if (picked) person.customerLableList = [...others, ...picked.map(({ name }) => name)]
}

export const customerTagColumn = (setting: FieldSetting | undefined): Column<Tagged> => ({
  ...configuredInput(setting),
  prop: 'customerLableList',
  name: '客户标签',
  type: 'link',
  // The default stands in for undefined only, so the list has to be absent or an array, not null.
  text: ({ customerLableList = [] }) => customerLableList.join('/'),
  click: chooseTags,
})
