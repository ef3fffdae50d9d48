/// <reference types="@capacitor/keyboard" />
/// <reference types="@capacitor/local-notifications" />
/// <reference types="@capacitor/push-notifications" />
import { existsSync } from 'node:fs'
import type { CapacitorConfig } from '@capacitor/cli'
import { dependencies } from './package.json'
import { company } from './phone/settings.ts'

const notOnAndroid = [
  // There, the system makes room for the keyboard,
  '@capacitor/keyboard',
  // and strangers' pages can be shown in a frame.
  '@capacitor/browser',
  // Google's push service ends the app at the first sign-in when its file is missing.
  ...(existsSync('google-services.json') ? [] : ['@capacitor/push-notifications']),
]

const config: CapacitorConfig = {
  appId: company.appId,
  appName: company.name,
  webDir: 'dist',
  backgroundColor: '#ffffff',
  android: { includePlugins: Object.keys(dependencies).filter(name => !notOnAndroid.includes(name)) },
  plugins: {
    // The phone's own network asks the gateway, which knows no other origins.
    CapacitorHttp: { enabled: true },
    // The app announces messages itself while it is in front.
    PushNotifications: { presentationOptions: [] },
    LocalNotifications: { smallIcon: 'ic_notice' },
    // Dark signs on the white header, in the phone's dark mode too. Pages reach under them; knowing that early spares a jump.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    // White instead of black behind the keyboard while it slides in.
    Keyboard: { autoBackdropColor: 'auto' },
  },
}

export default config
