/*
 * Builds the agreement texts that a user can read, as plain data for a popup to lay out. Each
 * exported function takes no argument and returns a complete `Agreement`, with names and phone
 * numbers filled in from the settings at the moment of the call. `readAgreement` picks a function
 * by its export name and calls it, so the names of the exports double as the keys its callers
 * pass. It loads these texts on demand, and the type import it also has costs nothing at run time.
 */
import { buildSettings, settings } from '@/core/settings'

/**
 * The shape that all the texts share: opening paragraphs first, then articles in the order they
 * are shown. The numbering, such as 一、, is part of each heading, so inserting or moving an article
 * means renumbering those after it by hand.
 */
export interface Agreement {
  title: string
  opening: string[]
  articles: { heading: string; paragraphs: string[] }[]
}

/**
 * The party named in the texts. An empty `operatorName` counts as missing because of `||`, and the
 * system's name then stands in: a system called 甲 gives 甲的运营方.
 */
const operator = () => buildSettings.operatorName || `${settings.systemName}的运营方`

/** What a customer of the platform agrees to with the first sign-in. */
export function serviceAgreement(): Agreement {
  const company = operator()
  const system = settings.systemName
  return {
    title: `${system}平台服务协议`,
    opening: [
      `欢迎使用${system}。本协议由您与${company}共同订立，请在使用前完整阅读；勾选同意或继续使用，即表示您接受本协议的全部内容。`,
    ],
    articles: [
      {
        heading: '一、服务内容',
        paragraphs: [
          `${system}为住房租赁企业及其员工提供房源、合同、账单、工单、智能设备等业务的管理工具。平台不是租赁合同的当事人。`,
        ],
      },
      {
        heading: '二、账号与安全',
        paragraphs: [
          '账号仅限您本人使用。请妥善保管密码和验证码，发现账号被他人使用时，请立即修改密码并联系企业管理员。',
          '企业管理员可以为员工开通、调整或停用账号及权限。',
        ],
      },
      {
        heading: '三、数据的使用',
        paragraphs: [
          '您录入的房源、租客、业主及资金数据归您所在企业所有，仅可用于该企业的租赁业务。未经授权，不得导出、转让或公开他人的个人信息。',
        ],
      },
      {
        heading: '四、使用规范',
        paragraphs: ['您应保证录入信息真实、合法，不得利用平台从事违法活动，也不得干扰平台的正常运行。'],
      },
      {
        heading: '五、责任与变更',
        paragraphs: [
          '因不可抗力、通信故障或设备原因造成服务中断的，平台将尽力恢复。协议更新时会在平台内公示，继续使用即表示接受更新后的内容。',
        ],
      },
    ],
  }
}

/** The collection and use of personal information, as one edition asks for it when a password is reset. */
export function personalInformationAgreement(): Agreement {
  // Unlike its two neighbours, this text takes nothing from `settings` directly; the system's name
  // gets in only when `operator` falls back on it. The phone numbers near the end are joined with
  // 、, and an empty list joins to an empty text, so the sentence pointing to the published number
  // takes their place.
  const company = operator()
  return {
    title: '个人信息收集/使用协议',
    opening: [
      `根据《中华人民共和国网络安全法》等法律规定，${company}及其公寓管理产品（品牌：Corvel，以下简称“本系统”）在提供服务时需要收集和使用用户的个人信息。`,
      '请您完整阅读本协议。阅读后继续使用本系统，即视为您同意本协议的全部内容。',
    ],
    articles: [
      {
        heading: '一、定义',
        paragraphs: [
          `用户：使用本系统的房东、租客及工作人员。公司：${company}。本系统：公司提供的公寓管理软件及其移动端。`,
          '个人信息：能够单独或与其他信息结合识别个人身份的信息，例如姓名、出生日期、身份证件号码、住址、电话号码、人脸照片和银行账号。',
        ],
      },
      {
        heading: '二、收集与使用',
        paragraphs: [
          '我们仅为以下目的收集和使用个人信息：（1）识别用户身份；（2）传达合同的主要条款；（3）处理咨询、邀约和投诉；（4）履行合同并结算费用；（5）依法向公安机关登记流动人口及出租、承租信息。',
          '我们只收集实现上述目的所必需的最少信息。',
          '您有权查询、更正、删除您的个人信息，并可申请注销账号。我们不会将您的个人信息用于直接营销。',
        ],
      },
      {
        heading: '三、保存与使用期限',
        paragraphs: [
          '个人信息在合同有效期内保存和使用；目的已经实现或您提出要求时，我们将予以删除，法律另有规定的除外。',
        ],
      },
      {
        heading: '四、拒绝同意的权利',
        paragraphs: ['您有权拒绝同意。拒绝提供必要信息时，我们可能无法为您办理签约、入住登记及费用结算。'],
      },
      {
        heading: '五、生效与变更',
        paragraphs: ['本协议自您同意之时生效。内容变更时，我们会在本系统内公示，并在必要时重新征得您的同意。'],
      },
      {
        heading: '六、适用法律与其他',
        paragraphs: [
          '本协议适用中华人民共和国法律；争议协商不成的，向公司所在地人民法院起诉。在法律允许的范围内，公司对本协议享有解释权。部分条款无效的，不影响其他条款的效力。',
          `联系电话：${buildSettings.servicePhones.join('、') || '请见公司公示的客服电话'}。`,
        ],
      },
      { heading: '七、附则', paragraphs: ['以书面签署或通过小程序确认本协议，具有同等效力。'] },
    ],
  }
}

/** How the app deals with the data of those who work with it. */
export function privacyAgreement(): Agreement {
  // Reached through `readAgreement` only when the build has no `privacyPolicyUrl`; otherwise that
  // address is opened and this text is never built.
  const company = operator()
  const system = settings.systemName
  return {
    title: '隐私政策',
    opening: [`${company}重视您的个人信息。本政策说明您在使用${system}时，我们如何收集、使用和保护这些信息。`],
    articles: [
      {
        heading: '一、我们收集的信息',
        paragraphs: [
          '账号信息：姓名、手机号、所属企业和部门，用于识别您的身份和权限。',
          '设备信息：设备标识、型号和系统版本，用于登录安全和消息推送。',
        ],
      },
      {
        heading: '二、设备权限',
        paragraphs: [
          '相机和相册用于扫码、拍照和上传图片；位置用于地图找房；蓝牙用于连接智能门锁和电表；通知用于提醒您处理工作。各项权限仅在您使用相应功能时申请，您可以随时在系统设置中关闭。',
        ],
      },
      {
        heading: '三、信息的保存和共享',
        paragraphs: ['您录入的业务数据归您所在企业所有。除法律要求或经您同意外，我们不会向第三方提供您的个人信息。'],
      },
      {
        heading: '四、您的权利',
        paragraphs: ['您可以在“我的”中查看和修改个人信息，也可以联系企业管理员或客服停用账号。'],
      },
    ],
  }
}
