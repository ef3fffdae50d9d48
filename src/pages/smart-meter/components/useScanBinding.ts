import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { analyzeStarMeterInfo, registerMeter, type MeterAnalysis, type MeterCode } from '@/areas/binding/api/scan'
import { bindOne } from '@/areas/binding/flows/binding'
import { blankFilling, blankTerms } from '@/areas/binding/rules/requests'
import { hasWifi, isPrepaidOnly, readMeterCode } from '@/areas/binding/rules/scannedCodes'
import type { Source } from '@/areas/binding/rules/vendors'
import type { Noted, Site } from '@/areas/binding/screens'
import { delay } from '@/areas/devices/bluetooth/timing'
import { viewMeter } from '@/areas/meters/api/detail'
import { MeterModel, PaymentMode, type MeterKind } from '@/areas/meters/codes'
import { settleDrafts, useDraft } from '@/components/form/useDraft'
import { copyOf } from '@/core/copy'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import type { Yuan } from '@/core/money'
import { okReply } from '@/core/request'

/** The vendor's cloud needs this long before it knows a meter that has just been registered. */
const REGISTERING_TIME = 1200

/** The maker of the meters whose codes name none. */
const BOMING = 'BOMING'

interface Scanned {
  code: string
  /** What was entered for the house before. */
  noted?: Noted
}

/** From the code on a Lumio meter to the meter in its house: analysed, registered, bound. */
export function useScanBinding(
  source: Source & { kind: MeterKind },
  { houseId, fullAddress }: Site,
  { code: text, noted }: Scanned,
) {
  const { kind, account } = source
  const authAccountId = account.id
  const { form: codeForm, ...code } = readMeterCode(kind, text)
  const isSingle = codeForm === 'single'

  const form = reactive({
    commProviderCode: '',
    type: undefined as MeterModel | undefined,
    installAddress: fullAddress,
    paymentMode: PaymentMode.prepaid as PaymentMode,
    overdraft: 0 as Yuan | undefined,
    terms: copyOf(noted?.terms) ?? blankTerms(),
  })
  useDraft(`scanned/${houseId}/${text}`, form)

  const meter = shallowRef<MeterAnalysis>()
  const isAnalysing = ref(false)
  /** The code tells all that the analysis needs, or the user has. */
  const isTold = computed(() => !isSingle || !!(form.commProviderCode && form.type))
  const told = (): MeterCode =>
    isSingle ? { ...code, commProviderCode: form.commProviderCode, deviceCode: null, type: form.type } : code
  let newest = 0

  async function analyse() {
    if (!code.deviceNo || !isTold.value) return
    const mine = ++newest
    isAnalysing.value = true
    const by = isSingle ? {} : { authAccountId }
    const reply = await okReply(analyzeStarMeterInfo[kind]({ ...by, ...told() }))
    if (mine !== newest) return
    isAnalysing.value = false
    const { commProviderCode, deviceCode } = told()
    meter.value = reply?.data && {
      ...{ ...told(), ...reply.data },
      ...(codeForm !== 'boming' && { commProviderCode, deviceCode }),
    }
    if (isPrepaidOnly(kind, meter.value)) form.paymentMode = PaymentMode.prepaid
  }
  watch(() => [form.commProviderCode, form.type], analyse, { immediate: true })

  /** A collector only gathers the readings of other meters. */
  const isCharged = computed(() => (meter.value?.type ?? form.type) !== MeterModel.collector)
  const bound = shallowRef<{ id: string; needsNetwork: boolean }>()

  /** What was entered for a meter of another kind, or for another way to pay, isn't asked for any more. */
  function charges() {
    const { paymentMode, overdraft, terms } = form
    if (!isCharged.value)
      return { paymentMode: PaymentMode.prepaid, overdraft: 0, terms: { ...terms, unitPrice: undefined } }
    return { paymentMode, overdraft: paymentMode === PaymentMode.prepaid ? overdraft : 0, terms }
  }

  async function bind(): Promise<void> {
    if (isAnalysing.value) return toast('正在识别设备，请稍候')
    // Where the analysis has failed, the vendor may still know the meter by its number.
    const known = meter.value ?? { commProviderCode: BOMING, ...told() }
    const { deviceNo: sn, type: deviceType, deviceCode, commProviderCode } = known
    if (!sn) return toast('二维码中没有设备编号，请重新扫码')
    const { paymentMode, overdraft, terms } = charges()
    const { unitPrice, extraFeeSettingList } = terms
    const registered = await okReply(
      registerMeter[kind]({
        ...{ authAccountId, brand: account.brand, deviceNo: sn, name: form.installAddress, paymentMode, overdraft },
        ...{ unitPrice, extraFeeSettingList, extraInfo: kind === 'water' ? {} : { deviceCode, commProviderCode } },
      }),
    )
    const meterId = registered?.data
    if (!meterId) return registered && toast('没有返回设备id，请重试')
    await delay(REGISTERING_TIME)
    const fields = {
      deviceType,
      sn,
      meterId,
      name: fullAddress,
      ...(kind === 'water' && { deviceId: meterId, uuid: meterId }),
    }
    const device = { key: meterId, label: sn, fields }
    const filling = { ...blankFilling({ houseId, fullAddress }, terms), remark: noted?.remark ?? '', device }
    const id = (await bindOne(source, filling, noted?.pubAllocationMode))?.deviceId
    if (!id) return
    settleDrafts()
    emitEvent('deviceBound', houseId)
    const view = (await okReply(viewMeter[kind]({ id })))?.data
    // Whether it needs a network is known without its record too.
    bound.value = { id, needsNetwork: hasWifi(view ?? known) && view?.isNetworkConfigured !== 1 }
  }

  return { form, deviceNo: code.deviceNo, isSingle, isTold, meter, isAnalysing, isCharged, analyse, bind, bound }
}
