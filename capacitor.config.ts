/// <reference types="@capacitor/push-notifications" />
import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'com.example.rental',
  appName: 'Halvik管家',
  webDir: 'dist',
  plugins: {
    // The phone's own network asks the gateway, which knows no other origins.
    CapacitorHttp: { enabled: true },
    // The app announces messages itself while it is in front.
    PushNotifications: { presentationOptions: [] },
  },
}

export default config
