/*
 * Checks which approval the screen shows after its record is read again. Each test connects its
 * replies first, then mounts the screen through `openScreen` and reloads the record. The faked
 * view replies use the requested approval's id as title, so the heading tells which one was asked
 * for.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { h, type Component } from 'vue'
import { expect, it } from 'vitest'
import { useRecord } from '@/components/frame/useRecord'
import { connectEndpoints } from '@/core/endpoint'
import { provideScreen } from '@/core/navigation/screen'
import { AuditStatus } from '../codes'
import ApprovalScreen from './ApprovalScreen.vue'

/** The screen of the check-in `c1`, opened by its first approval and standing by its second. */
function openScreen({ showsAll = true, present = (): string => 'second' } = {}) {
  const entry = { id: 'screen', query: { id: 'c1', auditInstanceId: 'first' }, forms: new Set() }
  const AppScreen = { template: '<div><slot /></div>' }
  // Replaced during `setup`, which runs within `mount`, so the function returned below reaches the
  // record's own reload.
  let reload = () => Promise.resolve()
  const screen = mount(
    {
      setup() {
        provideScreen(entry as never)
        // `present` is called on each load, so a test can change what the next reload brings.
        const record = useRecord(async () => ({ code: 200, data: { id: 'c1', auditInstanceId: present() } }))
        reload = record.reload
        return () => h(ApprovalScreen as Component, { record, showsAll })
      },
    },
    { global: { stubs: { AppScreen } } },
  )
  return { screen, reload: () => reload() }
}

it('stays with the approval that was just decided, also where it was opened by an earlier one', async () => {
  let isDecided = false
  connectEndpoints(async ({ url, data }) => {
    // Once decided, the approval is gone from the pending list, which therefore can't be what
    // keeps it on screen.
    if (url.includes('list_biz_audit_instance'))
      return { code: 200, data: { pendingAuditInstanceList: isDecided ? [] : [{ auditInstanceId: 'second' }] } }
    return {
      code: 200,
      data: { title: (data as { auditInstanceId: string }).auditInstanceId, bizStatus: AuditStatus.passed },
    }
  })
  const { screen, reload } = openScreen()
  // The replies arrive in promises, so the heading is read only after these have settled.
  const title = async () => {
    await flushPromises()
    return screen.get('h2').text()
  }
  expect(await title()).toBe('second')
  isDecided = true
  await reload()
  expect(await title()).toBe('second')
})

it('goes on to the approval under which its record was submitted anew', async () => {
  connectEndpoints(async ({ data }) => {
    const { auditInstanceId: title } = data as { auditInstanceId: string }
    return { code: 200, data: { title, bizStatus: title === 'first' ? AuditStatus.rejected : AuditStatus.running } }
  })
  let present = 'first'
  const { screen, reload } = openScreen({ showsAll: false, present: () => present })
  await flushPromises()
  // Takes effect with the reload below; until then the screen stands by `first`, which is
  // rejected.
  present = 'second'
  await reload()
  await flushPromises()
  expect(screen.get('h2').text()).toBe('second')
})
