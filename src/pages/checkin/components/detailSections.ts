import type { EmergencyContact } from '@/areas/checkIns/api'
import type { DetailSettings } from '@/areas/checkIns/rules/fields'
import type { Person } from '@/areas/checkIns/rules/person'
import { accountColumns, useDetailColumns } from '@/areas/people/components/personColumns'
import { relationList } from '@/areas/people/rules/options'
import type { Column, SectionOptions } from '@/components/configured/columns'
import { isRequired } from '@/core/fieldConfig'
import { isGoodPhone } from '@/core/phone'

export const ACCOUNT = '收款账号'

const phoneCheck = (message: string) => (phone: string) => (isGoodPhone(phone) ? '' : message)

/** The shared rows about a person, in the order and with the words in which a check-in asks for them. */
export function useDetailSections(settings: DetailSettings): () => SectionOptions<Person>[] {
  const detailColumns = useDetailColumns()

  return () => {
    const shared = [...detailColumns({}), ...accountColumns(undefined)] as Column<Person>[]
    const row = (
      prop: keyof Person,
      key: keyof DetailSettings,
      message: string,
      own: Partial<Column<Person>> = {},
    ) => ({
      ...shared.find(column => column.prop === prop),
      ...{ prop, message, required: isRequired(settings[key]) },
      ...own,
    })
    const person = [
      row('nationality', 'people', '请选择民族'),
      row('maritalStatus', 'marriage', '请选择婚姻状况'),
      row('maritalDate', 'marriage', '请选择结婚日期'),
      row('birthday', 'birthday', '请选择出生日期'),
      row('nation', 'nation', '请选择籍贯', { nationOnly: true }),
      row('educationId', 'education', '请选择学历'),
      row('interest', 'interest', '请选择爱好'),
      row('domicileAddress', 'domicileAddress', '请输入户籍地址'),
    ]
    const ofBank = settings.bank ? 'bank' : 'paymentType'
    const account = [
      row('paymentType', 'paymentType', '请选择账号类型'),
      row('paymentNo', 'paymentType', '请输入收款账号信息'),
      row('bank', ofBank, '请输入收款银行'),
      row('subBank', ofBank, '请输入收款支行'),
    ]
    const work = [
      row('profession', 'profession', '请选择职业'),
      row('employer', 'employer', '请输入工作单位'),
      row('employerAddress', 'employerAddress', '请输入工作地点'),
      row('employerContactPerson', 'unitContact', '请输入单位联系人姓名', { name: '单位联系人', maxlength: 20 }),
      row('employerContactPhone', 'unitContact', '请输入单位联系人电话', {
        name: '单位联系人电话',
        type: 'phone',
        check: phoneCheck('请输入正确的单位联系人电话'),
      }),
      row('postalAddress', 'postalAddress', '请输入联系地址'),
      row('email', 'email', '请输入电子邮箱', { check: undefined }),
    ]
    return [
      { title: '基本信息', columns: person },
      { title: ACCOUNT, columns: account },
      { title: '工作与联系方式', columns: work },
    ]
  }
}

export function contactSection(settings: DetailSettings, place: 1 | 2): SectionOptions<EmergencyContact> {
  const title = `紧急联系人${place}`
  const required = isRequired(settings[`emergencyInfo${place}`])
  const needsRelation = isRequired(settings[`emergencyType${place}`])
  return {
    title,
    columns: [
      {
        prop: 'type',
        name: '关系',
        type: 'picker',
        options: relationList,
        required: needsRelation,
        message: `请选择${title}关系`,
      },
      { prop: 'name', name: '姓名', maxlength: 20, required, message: `请输入${title}姓名` },
      {
        prop: 'phone',
        name: '电话',
        type: 'phone',
        required,
        message: `请输入${title}电话`,
        check: phoneCheck(`请输入正确的${title}电话`),
      },
    ],
  }
}
