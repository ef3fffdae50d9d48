/*
 * Turns an entry and its dictionaries into the rows of the form. `requestColumns` puts the
 * requester's rows together with those of the order's kind and the visit rows handed to it, and
 * `detailColumns` adds description, files and remark. Values such as `isShow`, `disabled` and
 * `text` are worked out while these functions run, so the rows have to be built again when the
 * form, settings or lists change. The callbacks write to the shared form, directly or through the
 * entry's own methods.
 */
import type { OrderEntry } from '@/areas/workOrders/api/records'
import { ConsigneeType, consigneeTypes, genders, nameIn, orderSources, Requester } from '@/areas/workOrders/codes'
import { WITH_OCCUPANTS } from '@/areas/workOrders/rules/entry'
import { kinds } from '@/areas/workOrders/rules/kinds'
import { NO_DATA } from '@/components/common/failure'
import type { Column } from '@/components/configured/columns'
import { STILL_LOADING } from '@/components/form/useSubmit'
import { pickInGroups } from '@/components/pickers/pick'
import { storedText } from '@/components/pickers/stored'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isLocked, isPrescribed, isRequired, type FieldSetting } from '@/core/fieldConfig'
import { open } from '@/core/navigation'
import { isGoodPhone } from '@/core/phone'
import type { Entry } from './useEntry'
import type { useEntryLists } from './useEntryLists'

// The rows of the entry form, in the order in which they are drawn and checked.

type Row = Column<OrderEntry>
type Lists = ReturnType<typeof useEntryLists>

/**
 * Spread into a row, so whatever is written after it wins, as `required: true` does for the type
 * of a general order.
 */
const asked = (setting: FieldSetting | undefined, message: string) => ({ required: isRequired(setting), message })

/** Where, and who asks. */
function requesterColumns({ kind, form, settings, ...entry }: Entry): Row[] {
  const { request, requester } = kinds[kind]
  const [noPhone, wrongPhone] =
    kind === 'distribution' ? ['请输入申请人电话!', '申请人电话格式不正确!'] : ['请输入手机号!', '手机号码输入错误!']
  // Name and phone are locked by what is in `entry.known`, not by what is in the form. Judged by
  // the form, a name that came empty would lock itself at the first letter typed. A locked phone
  // stays open until the known number is a good one.
  return [
    {
      ...{ prop: 'sourceType', name: '工单来源', type: 'choice', options: orderSources },
      ...{ isShow: kind !== 'distribution', disabled: entry.isSourceFixed, cb: entry.followSource },
    },
    {
      ...{ prop: 'fullAddress', name: `${request}地址`, type: 'link', required: true, message: `请填写${request}地址` },
      ...{ disabled: entry.isAddressFixed(), click: entry.chooseAddress },
    },
    {
      ...{ prop: 'belongType', name: `${requester}身份`, type: 'choice', cb: entry.followRole },
      isShow: form.constituteType === WITH_OCCUPANTS,
      options: [
        { id: Requester.occupant, name: '入住人' },
        { id: Requester.signer, name: '承租人' },
      ],
    },
    {
      ...{ prop: 'applyName', name: `${requester}姓名`, maxlength: 50, required: true },
      message: kind === 'repair' ? '请填写报修人姓名' : '请填写申请人姓名',
      disabled: isLocked(settings.value.applyName) && !!entry.known.applyName,
    },
    {
      ...{ prop: 'applyPhone', name: `${requester}电话`, type: 'phone', required: true, message: noPhone },
      check: phone => (isGoodPhone(phone) ? '' : wrongPhone),
      disabled: isLocked(settings.value.applyPhone) && isGoodPhone(entry.known.applyPhone),
    },
  ]
}

function repairColumns({ form, settings }: Entry, lists: Lists): Row[] {
  async function chooseType() {
    // `undefined` means that the types haven't come yet, an empty list that there are none; each
    // gets its own message.
    if (!lists.repairTypes?.length) return toast(lists.repairTypes ? NO_DATA : STILL_LOADING)
    const picked = await pickInGroups('维修物件类型', lists.repairTypes, [form.repairTypeId, form.repairArticleTypeId])
    if (!picked) return
    // A group may be chosen without an article. The empty item then clears the article of the
    // earlier choice, which would otherwise stay under the new type.
    const { group, item = { id: '', name: '' } } = picked
    update(form, {
      repairTypeId: group.id,
      repairArticleTypeId: item.id,
      repairArticleTypeName: item.name,
    })
  }
  // The text joins the names that are there: type A with article B reads "A/B", type A alone "A".
  // With neither name, `storedText` decides from the stored id and whether the types have come.
  return [
    {
      ...{ prop: 'repairTypeId', name: '维修物件类型', type: 'link', click: chooseType },
      ...asked(settings.value.repairType, '请选择维修物件类型'),
      text:
        [nameIn(lists.types, form.repairTypeId), form.repairArticleTypeName].filter(Boolean).join('/') ||
        storedText(form.repairTypeId, !!lists.repairTypes),
    },
    {
      ...{ prop: 'repairBrandTypeId', name: '品牌', type: 'picker', options: lists.brands },
      storedName: form.repairBrandTypeName,
      // The order keeps the brand's name beside its id, so the name has to be looked up again
      // after each choice.
      cb: () => (form.repairBrandTypeName = nameIn(lists.brands, form.repairBrandTypeId)),
    },
  ]
}

function deliveryColumns({ form, settings }: Entry): Row[] {
  const { expectCompleteDate, renterInfo, userType, userName, userPhone, gender } = settings.value
  // While no type is chosen, `Number(undefined)` is `NaN`, which differs from `other`, so the name
  // is searched for then too. It is typed by hand for `other` alone.
  const isSearched = Number(form.userType) !== ConsigneeType.other
  async function search() {
    // The search screen's answer is written onto the form as it comes, so its keys must be fields
    // of the entry.
    update(
      form,
      await open('pages/workorder/distribution/userNameSearch', { type: form.userType }, { userName: form.userName }),
    )
  }
  const consignee: Row[] = [
    {
      ...{
        prop: 'userType',
        name: '收货人类型',
        type: 'picker',
        options: consigneeTypes,
        disabled: isPrescribed(userType),
        // One from before the lock, or from another department, can still be set right.
        allowEdit: String(form.userType) !== String(userType?.default),
        defaultVal: userType?.default,
      },
      ...asked(userType, '请选择收货人类型'),
      // Name and phone belong to a consignee of the former type and go with it. The gender falls
      // back to the department's default, or to `undefined` where that is missing or `null`.
      cb: () => update(form, { userName: '', userPhone: '', gender: gender?.default ?? undefined }),
    },
    {
      prop: 'userName',
      name: '收货人姓名',
      maxlength: 50,
      ...asked(userName, '请填写收货人姓名'),
      ...(isSearched && { type: 'link', click: search }),
    },
    {
      ...{ prop: 'userPhone', name: '收货人电话', type: 'phone', ...asked(userPhone, '请填写收货人电话') },
      check: phone => (isGoodPhone(phone) ? '' : '收货人电话格式不正确!'),
    },
    { prop: 'gender', name: '收货人性别', type: 'picker', options: genders, ...asked(gender, '请选择收货人性别') },
  ]
  // The consignee's rows appear only where `renterInfo.show` is exactly 1; without that setting
  // the date stands alone.
  return [
    {
      prop: 'expectCompleteDate',
      name: '期望完成日期',
      type: 'date',
      ...asked(expectCompleteDate, '请选择期望完成日期'),
    },
    ...(renterInfo?.show === 1 ? consignee : []),
  ]
}

export function requestColumns(entry: Entry, lists: Lists, visit: Row[]): Row[] {
  const { kind, form, settings } = entry
  // This has to come first: the code below reads `types` and `sources` without checking that the
  // kind has them.
  if (kind === 'distribution') return [...requesterColumns(entry), ...deliveryColumns(entry)]
  const { types, sources } = kinds[kind]
  const type: Row = {
    prop: types.field,
    name: types.name,
    type: 'picker',
    options: lists.types,
    ...asked(settings.value[types.setting], `请选择${types.name}`),
  }
  const common: Row[] = [
    ...requesterColumns(entry),
    {
      prop: 'channelSourceId',
      // Beside "工单来源", which says who asked for it.
      name: '来源渠道',
      type: 'picker',
      options: lists.sources,
      ...asked(settings.value.channelSourceId, `请选择${sources.name}`),
    },
    ...visit,
  ]
  // A repair has its type tree and brand in place of the plain type row. A general order puts the
  // type first and requires it whatever the setting says; choosing one empties the address, unless
  // that is fixed to the house the order was raised from.
  if (kind !== 'universal') return [...common, ...(kind === 'repair' ? repairColumns(entry, lists) : [type])]
  // Another sort of job begins with its address anew.
  return [{ ...type, required: true, cb: () => entry.isAddressFixed() || (form.fullAddress = '') }, ...common]
}

/** The words and files that go with it; `picVideoList` is the form's to draw. */
export function detailColumns({ kind, settings }: Entry): Row[] {
  const { description, filesField } = kinds[kind]
  // The setting for files is found by the name of the kind's file field, except that `fileDTOList`
  // is configured as `fileIdList`.
  const { promotionDesc, applyComment, ...fields } = settings.value
  return [
    {
      prop: 'promotionDesc',
      name: description,
      type: 'textarea',
      maxlength: 500,
      isShow: !!description,
      ...asked(promotionDesc, `请输入${description}`),
    },
    {
      prop: 'picVideoList',
      type: 'slot',
      ...asked(fields[filesField === 'fileDTOList' ? 'fileIdList' : filesField], '请上传附件'),
    },
    { prop: 'applyComment', name: '备注', type: 'textarea', maxlength: 500, ...asked(applyComment, '请输入备注') },
  ]
}
