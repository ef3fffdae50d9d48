import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { usePayeeLock } from './payee'

it('locks whether somebody is a person or a company with their number', async () => {
  connectEndpoints(async () => ({ code: 200, data: { onOff: 0 } }))
  const lockOf = (idNo: string) =>
    effectScope().run(() =>
      usePayeeLock(
        () => 'd1',
        () => ({ idType: 1, name: '林小满', idNo }),
      ),
    )!
  const locks = [lockOf('330102199003078515'), lockOf('')]
  await flushPromises()
  expect(locks.map(({ value }) => value)).toEqual([['name', 'idNo', 'idType'], ['name']])
})
