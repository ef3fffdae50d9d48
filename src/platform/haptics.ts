import { onPhone } from './result'

/** A short tap that the hand feels; nothing where the device has none. */
export function openVibrate(): void {
  void onPhone(async () => {
    const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
    await Haptics.impact({ style: ImpactStyle.Medium })
  })
}
