import { MediaType } from '../codes'
import type { CoverPicture } from '../api/board'
import { stillOf } from '@/core/text'

/** The cover picture of a house in a list; for a video, one of its frames. */
export const coverUrl = (cover: CoverPicture | undefined): string | undefined =>
  cover?.fileType === MediaType.video ? stillOf(cover.fileUrl) : cover?.fileUrl
