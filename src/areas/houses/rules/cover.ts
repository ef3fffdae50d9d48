import { MediaType } from '../codes'
import type { CoverPicture } from '../api/board'
import { appendUrlParams } from '@/core/text'

/** The file store draws the frame at the first second. */
const STILL = 'x-oss-process=video/snapshot,t_1000,f_jpg,w_0,h_0,m_fast'

/** The cover picture of a house in a list; for a video, one of its frames. */
export const coverUrl = (cover: CoverPicture | undefined): string | undefined =>
  cover?.fileType === MediaType.video ? appendUrlParams(cover.fileUrl, STILL) : cover?.fileUrl
