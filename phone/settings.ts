// What the phone projects hold beyond Capacitor's templates. What Android asks for stands in `android/AndroidManifest.xml`.
import { loadEnv } from 'vite'

/** The oldest systems that the app runs on. The web build and both projects follow from these. */
export const oldest = {
  /** Android 8: the scanner needs it. */
  android: 26,
  /** The Chromium of Android's web view. Phones without Google's store keep the one that they came with. */
  webView: 99,
  /** An iPhone's web view comes with the system. Older ones lack what the app's scripts and styles use. */
  ios: '16.4',
}

/** From the `.env` files and the environment, as the web build reads them. Only what begins with VITE_ gets into the app. */
const env = loadEnv('production', process.cwd(), ['VITE_', 'ANDROID_', 'APPLE_'])

export const company = {
  name: env.VITE_APP_NAME ?? '',
  appId: env.VITE_APP_ID ?? '',
  version: env.VITE_VERSION ?? '',
  versionCode: Number(env.VITE_VERSION_CODE),
  gateway: env.VITE_GATEWAY_URL,
  enciphers: !!env.VITE_BODY_CIPHER,
  wechatAppId: env.VITE_WECHAT_APP_ID,
  wechatLink: env.VITE_WECHAT_UNIVERSAL_LINK,
  appleTeam: env.APPLE_TEAM,
  keystore: env.ANDROID_KEYSTORE,
  keystorePassword: env.ANDROID_KEYSTORE_PASSWORD ?? '',
  keyAlias: env.ANDROID_KEY_ALIAS ?? '',
  keyPassword: env.ANDROID_KEY_PASSWORD || env.ANDROID_KEYSTORE_PASSWORD || '',
}

const location = '用于在地图上显示您附近的房源、记录巡房位置，以及读取所连接的无线网络名称'
const photos = '用于上传您选择的照片和视频，以及将图片保存到相册'

/** The texts stand in the system's questions to the user. */
export const infoPlist = {
  NSCameraUsageDescription: '用于拍摄房源、合同和证件的照片与视频，以及扫描二维码',
  NSMicrophoneUsageDescription: '用于录制视频时的声音',
  NSPhotoLibraryUsageDescription: photos,
  NSPhotoLibraryAddUsageDescription: photos,
  NSLocationWhenInUseUsageDescription: location,
  // Apple wants this text because the plug-in's kit could ask. The app never does.
  NSLocationAlwaysAndWhenInUseUsageDescription: location,
  NSBluetoothAlwaysUsageDescription: '用于连接智能门锁和智能水电表',
  NSFaceIDUsageDescription: '用于面容登录',
  CFBundleURLTypes: [
    { CFBundleURLName: 'rental', CFBundleURLSchemes: ['rental'] },
    ...(company.wechatAppId ? [{ CFBundleURLName: 'weixin', CFBundleURLSchemes: [company.wechatAppId] }] : []),
  ],
  // Else WeChat counts as not installed.
  LSApplicationQueriesSchemes: ['weixin', 'weixinULAPI', 'weixinURLParamsAPI'],
  // The camera, the share sheet and the menus speak Chinese.
  CFBundleDevelopmentRegion: 'zh-Hans',
  CFBundleLocalizations: ['zh-Hans'],
  UIUserInterfaceStyle: 'Light',
  UISupportedInterfaceOrientations: ['UIInterfaceOrientationPortrait'],
  // Apple asks about encryption at each upload, unless there is none but the system's own.
  ...(company.enciphers ? {} : { ITSAppUsesNonExemptEncryption: false }),
}

export const entitlements = {
  'aps-environment': 'development',
  // The name of the network that a meter is to join
  'com.apple.developer.networking.wifi-info': true,
  // WeChat leads back by a link, which Apple looks up on its host.
  ...(company.wechatLink
    ? { 'com.apple.developer.associated-domains': [`applinks:${new URL(company.wechatLink).host}`] }
    : {}),
}

const collected = [
  'Name',
  'PhoneNumber',
  'PreciseLocation',
  'PhotosorVideos',
  'OtherUserContent',
  'PaymentInfo',
  'UserID',
  'DeviceID',
]

/** Apple refuses an app without it. The store's form asks for the same. */
export const privacyInfo = {
  NSPrivacyTracking: false,
  NSPrivacyTrackingDomains: [],
  NSPrivacyCollectedDataTypes: collected.map(kind => ({
    NSPrivacyCollectedDataType: `NSPrivacyCollectedDataType${kind}`,
    NSPrivacyCollectedDataTypeLinked: true,
    NSPrivacyCollectedDataTypeTracking: false,
    NSPrivacyCollectedDataTypePurposes: ['NSPrivacyCollectedDataTypePurposeAppFunctionality'],
  })),
  // Apple's codes for the app's own settings and its own files
  NSPrivacyAccessedAPITypes: [
    ['UserDefaults', 'CA92.1'],
    ['FileTimestamp', 'C617.1'],
  ].map(([kind, reason]) => ({
    NSPrivacyAccessedAPIType: `NSPrivacyAccessedAPICategory${kind}`,
    NSPrivacyAccessedAPITypeReasons: [reason],
  })),
}

export const xcodeSettings = {
  IPHONEOS_DEPLOYMENT_TARGET: oldest.ios,
  // iPhones only
  TARGETED_DEVICE_FAMILY: '1',
  MARKETING_VERSION: company.version,
  CURRENT_PROJECT_VERSION: company.versionCode,
  CODE_SIGN_ENTITLEMENTS: 'App/App.entitlements',
  // WeChat's kit extends classes of the system, which the linker would leave out.
  OTHER_LDFLAGS: '"$(inherited) -ObjC"',
  ...(company.appleTeam ? { DEVELOPMENT_TEAM: company.appleTeam } : {}),
}
