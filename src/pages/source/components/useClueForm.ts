import { computed, reactive, ref, shallowRef } from 'vue'
import { clueApi, type ClueForm } from '@/areas/clues/api'
import { Pool, poolNames, SCATTERED, type ClueKind } from '@/areas/clues/codes'
import { clueModules, clueRules, completion, presetClue, toForm, type ClueSettings } from '@/areas/clues/rules/form'
import { poolsWith } from '@/areas/clues/rules/operations'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { askUntilCome } from '@/components/form/askUntilCome'
import { useDictionary } from '@/components/form/useDictionary'
import { useKeptDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { useRecord } from '@/components/frame/useRecord'
import { uploadedIds } from '@/components/media/files'
import { getCityList, type City } from '@/core/api/regions'
import { update, withEmptied } from '@/core/copy'
import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import { okReply } from '@/core/request'
import { session } from '@/core/session'

/** For those who may add to both pools. */
const reactivationTitles = { renter: '激活潜在租客上线索', owner: '激活潜在业主线索' } as const

/** What the forms of both kinds share: the lead or its presets, the checks and the save. `onReady` completes it once the cities are there. */
export function useClueForm(kind: ClueKind, onReady: () => void) {
  const { query, finish } = useScreen<'pages/source/addsource/index'>()
  const id = query.id ?? query.reactivate
  const mayAdd = poolsWith(kind, 'add', session.marks.value)
  const pools = id ? [] : mayAdd
  const asked = Number(query.clueType) === Pool.public ? Pool.public : Pool.private
  const form = reactive<ClueForm>({
    clueType: pools.length === 1 ? pools[0]! : asked,
    name: '',
    phone: '',
    ...(kind === 'renter'
      ? { demandHouseTypeList: [], demandLabelList: [] }
      : { clueHouseType: SCATTERED, houseList: [] }),
  })

  const restore = useKeptDraft(`clue/${kind}/${id ?? ''}/${query.reactivate ? 'reactivate' : ''}`, form)
  if (!id) restore()

  const deptId = ref(id ? undefined : (session.employee.value?.deptId ?? ''))
  const record = id
    ? useRecord(
        () => clueApi[kind].view({ id }),
        clue => {
          update(form, toForm(clue, { isReactivated: !!query.reactivate }))
          // After a refused save it comes again, without what it lacks.
          presetClue(form, settings.value, false)
          restore()
          deptId.value = clue.deptId
        },
      )
    : undefined

  const sources = useDictionary('customerSource')
  const cities = shallowRef<City[]>([])
  const citiesCame = askUntilCome(
    options => getCityList(undefined, options),
    reply => void (cities.value = reply?.data ?? []),
  )
  const config = useFieldConfig<ClueSettings>(clueModules[kind], () => deptId.value, {}, { onLoad: propose })
  const settings = computed(() => config.fieldsObj)

  /** Lost answers come with a later tap. What would stand in for the company's settings until then would stay. */
  async function propose(): Promise<void> {
    await citiesCame()
    if (!config.isAnswered) return
    presetClue(form, settings.value, !id)
    onReady()
  }

  const hasPhone = () => !record?.data || !!(record.data.originPhone || record.data.phone)
  const { check } = useForm(form, () => clueRules(settings.value, form, hasPhone()))
  const { busy, submit } = useSubmit(async () => {
    if (!check()) return
    const houseList = form.houseList?.map(house => {
      const before = record?.data?.houseList?.find(({ id }) => id === house.id)
      return { ...withEmptied(house, before ?? {}), picIdList: uploadedIds(house.picList) }
    })
    const save = query.reactivate ? 'reactivate' : id ? 'edit' : 'add'
    if (
      !(await okReply<unknown>(
        clueApi[kind][save]({ ...form, ...completion(kind, form, sources.entries, cities.value), houseList }),
      ))
    )
      return
    toast('保存成功')
    finish(form.clueType)
    return true
  })

  const title = computed(() => {
    if (query.reactivate && mayAdd.length > 1) return reactivationTitles[kind]
    return `${query.reactivate ? '激活' : id ? '编辑' : '添加'}${poolNames[kind][form.clueType]}`
  })
  const poolChoices = pools.map(pool => ({ id: pool, name: poolNames[kind][pool] }))
  return { form, isNew: !id, record, settings, cities, poolChoices, title, busy, submit }
}
