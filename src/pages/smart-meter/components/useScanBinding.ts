import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { analyzeStarMeterInfo, registerMeter, type MeterAnalysis } from '@/areas/binding/api/scan'
import { bindOne } from '@/areas/binding/flows/binding'
import { blankFilling, blankTerms } from '@/areas/binding/rules/requests'
import { hasWifi, isPrepaidOnly, readMeterCode } from '@/areas/binding/rules/scannedCodes'
import type { Source } from '@/areas/binding/rules/vendors'
import type { Site } from '@/areas/binding/screens'
import { delay } from '@/areas/devices/bluetooth/timing'
import { viewMeter } from '@/areas/meters/api/detail'
import { MeterModel, PaymentMode, type MeterKind } from '@/areas/meters/codes'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import type { Yuan } from '@/core/money'
import { okReply } from '@/core/request'

/** The vendor's cloud needs this long before it knows a meter that has just been registered. */
const REGISTERING_TIME = 1200

/** From the code on a Lumio meter to the meter in its house: analysed, registered, bound. */
export function useScanBinding(source: Source & { kind: MeterKind }, { houseId, fullAddress }: Site, text: string) {
  const { kind, account } = source
  const { form: codeForm, ...code } = readMeterCode(kind, text)
  const isSingle = codeForm === 'single'

  const form = reactive({
    commProviderCode: '',
    type: undefined as number | undefined,
    installAddress: fullAddress,
    paymentMode: PaymentMode.prepaid as PaymentMode,
    overdraft: 0 as Yuan | undefined,
    terms: blankTerms(),
  })

  const meter = shallowRef<MeterAnalysis>()
  const isAnalysing = ref(false)
  /** The code tells all that the analysis needs, or the user has. */
  const isTold = computed(() => !isSingle || !!(form.commProviderCode && form.type))
  let newest = 0

  async function analyse() {
    if (!code.deviceNo || !isTold.value) return
    const mine = ++newest
    const told = isSingle && { commProviderCode: form.commProviderCode, type: form.type, deviceCode: null }
    isAnalysing.value = true
    const reply = await okReply(analyzeStarMeterInfo[kind]({ authAccountId: account.id, ...code, ...told }))
    if (mine !== newest) return
    isAnalysing.value = false
    meter.value = reply?.data && { ...reply.data, ...(codeForm === 'parted' && code) }
    if (isPrepaidOnly(kind, meter.value)) form.paymentMode = PaymentMode.prepaid
  }
  watch(() => [form.commProviderCode, form.type], analyse, { immediate: true })

  /** A collector only gathers the readings of other meters. */
  const isCharged = computed(() => (meter.value?.type ?? form.type) !== MeterModel.collector)
  const bound = shallowRef<{ id: string; needsNetwork: boolean }>()

  async function bind(): Promise<void> {
    if (!meter.value) return toast('未能识别设备，请重新识别')
    const { deviceNo: sn, type: deviceType, deviceCode, commProviderCode } = meter.value
    const { installAddress: name, paymentMode, overdraft, terms } = form
    const { unitPrice, extraFeeSettingList } = terms
    const registered = await okReply(
      registerMeter[kind]({
        ...{ authAccountId: account.id, brand: account.brand, deviceNo: sn, name, paymentMode, overdraft },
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
    const filling = { ...blankFilling({ houseId, fullAddress }, terms), device: { key: meterId, label: sn, fields } }
    const id = (await bindOne(source, filling))?.deviceId
    if (!id) return
    emitEvent('deviceBound', houseId)
    const view = (await okReply(viewMeter[kind]({ id })))?.data
    bound.value = { id, needsNetwork: !!view && hasWifi(view) && view.isNetworkConfigured !== 1 }
  }

  return { form, deviceNo: code.deviceNo, isSingle, isTold, meter, isAnalysing, isCharged, analyse, bind, bound }
}
