/*
 * Taps the fourth tile of a read-only set of papers and checks that the preview gets the whole
 * list, opened at that photo.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { previewFiles } from '@/components/media/preview'
import { photoSchemes, photosFromFiles } from '../rules/photos'
import IdentityPhotoFields from './IdentityPhotoFields.vue'

vi.mock('@/components/media/preview')

it('lets whoever reads papers leaf through all of them', async () => {
  // Two files share `subBizType` 4, so the preview must count across kinds.
  const files = [1, 2, 4, 4].map((subBizType, at) => ({ id: `f${at}`, origin: `${at}.jpg`, bizType: 2, subBizType }))
  const scheme = photoSchemes.person
  const papers = mount(IdentityPhotoFields, {
    props: { modelValue: photosFromFiles(files, scheme), scheme, readonly: true },
  })
  await papers.findAll('.tile')[3]!.trigger('click')
  expect(previewFiles).toHaveBeenCalledWith(files, 3)
})
