/*
 * Polyfills load first, and startApp finishes before the app is mounted.
 */
import './app/polyfills'
import '@fontsource/barlow-condensed/latin-500.css'
import './styles/base.css'
import { createApp } from 'vue'
import App from './App.vue'
import { startApp } from '@/app/launch'

await startApp()
createApp(App).mount('#app')
