/** How the pictures of decisions and comments are filed. */
export const APPROVAL_UPLOAD = { bizType: 21, subBizType: 1 }
export const WAIT_FOR_PICTURES = '图片正在上传中，请稍后'
