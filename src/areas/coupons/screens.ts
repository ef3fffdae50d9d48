/*
 * Registers the coupon screens with the navigation types: one plain, one opened by id, one handed
 * its coupons.
 */
import type { Plain } from '@/core/navigation'
import type { Coupon } from './api'

declare module '@/core/navigation' {
  interface Screens {
    'pages/coupon/index': Plain
    'pages/coupon/couponDetail': { query: { id: string } }
    'pages/coupon/couponList': { input: readonly Coupon[] }
  }
}
