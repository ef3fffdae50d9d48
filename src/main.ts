import '@fontsource/barlow-condensed/latin-500.css'
import './styles/base.css'
import { createApp } from 'vue'
import App from './App.vue'
import { startApp } from '@/app/launch'
import { isPhone } from './platform/result'

await startApp()
createApp(App).mount('#app')
if (isPhone)
  void import('@/areas/messages/flows/notificationPrompt').then(({ checkNotifyPermission }) => checkNotifyPermission())
