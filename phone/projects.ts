// Finishes the projects that Capacitor has made from its templates: what stands in this folder is laid over them.
import { appendFileSync, copyFileSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { relative } from 'node:path'
import plist, { type PlistObject } from 'plist'
import { company, entitlements, infoPlist, oldest, privacyInfo, xcodeSettings } from './settings.ts'

/** Each takes the project's folder. */
export const finish = { android: finishAndroid, ios: finishIos }

/** A text as Gradle writes it */
const quoted = (text: string) => `'${text.replace(/[\\']/g, '\\$&')}'`

/**
 * Gradle resolves `file()` from the module's folder, so a keystore path given from the working
 * directory is rewritten from `android/app`: `keys/app.jks` becomes `../../keys/app.jks`. Both
 * build types share the one signing entry.
 */
const signature = (keystore: string) => `
    signingConfigs {
        company {
            storeFile file(${quoted(relative('android/app', keystore))})
            storePassword ${quoted(company.keystorePassword)}
            keyAlias ${quoted(company.keyAlias)}
            keyPassword ${quoted(company.keyPassword)}
        }
    }
    buildTypes {
        release {
            signingConfig signingConfigs.company
        }
        // WeChat answers only the signature that it knows.
        debug {
            signingConfig signingConfigs.company
        }
    }`

function finishAndroid(project = 'android'): void {
  // The template's pictures and styles; ours take their place.
  const resources = `${project}/app/src/main/res`
  // `rmSync` without `force` throws when a path is missing. A second run over the same project
  // therefore stops here at `values/styles.xml`, before the Gradle files get their additions
  // twice.
  for (const name of [...readdirSync(resources).filter(name => /^(drawable|mipmap)/.test(name)), 'values/styles.xml'])
    rmSync(`${resources}/${name}`, { recursive: true })
  // Of the plug-ins' two versions of Kotlin, Gradle would load both.
  appendFileSync(
    `${project}/variables.gradle`,
    `\n\next.minSdkVersion = ${oldest.android}\next.kotlin_version = '2.2.20'\n`,
  )
  // Gradle applies this second `android` block to the same settings as the template's, and the
  // later values win. That is why it is appended and nothing above it is edited. The two `setRoot`
  // paths count from `android/app`.
  appendFileSync(
    `${project}/app/build.gradle`,
    `
android {
    defaultConfig {
        versionCode ${company.versionCode}
        versionName ${quoted(company.version)}
    }
    // Gradle merges the manifest and the resources in this folder with the template's, and prefers them.
    sourceSets {
        debug.setRoot('../../phone/android')
        release.setRoot('../../phone/android')
    }${company.keystore ? signature(company.keystore) : ''}
}
`,
  )
  if (existsSync('google-services.json')) copyFileSync('google-services.json', `${project}/app/google-services.json`)
}

/**
 * A function as `to` gets the matched text, and its result goes in literally. In a plain string,
 * JavaScript would expand patterns such as `$&`.
 */
type Change = [from: RegExp, to: string | ((found: string) => string)]

/** Stops when a later template no longer has what is to be changed. */
function edit(file: string, changes: Change[]): void {
  // Each change works on the text that the one before it left, so their order counts. The file is
  // written after the last of them: if one pattern is missing, it stays as it was.
  const text = changes.reduce(
    (text, [from, to]) => {
      // `search` starts at the beginning whatever the pattern's flags, whereas `test` would
      // remember its place in a pattern with `g`.
      if (text.search(from) < 0) throw new Error(`${file}: Capacitor's template has no ${from} any more.`)
      return text.replace(from, to as string)
    },
    readFileSync(file, 'utf8'),
  )
  writeFileSync(file, text)
}

/** Xcode lists a file in four places, by ids. In each, the new one comes after a file of its kind. */
const addFile = (name: string, sibling: string): Change => [
  new RegExp(`^.*[ /]${sibling}\\b.*\n`, 'gm'),
  line => line + line.replaceAll(sibling, name).replace(/\b[0-9A-F]{4}(?=[0-9A-F]{20}\b)/g, 'A000'),
]

function finishIos(project = 'ios'): void {
  const app = `${project}/App/App`
  const write = (file: string, content: object) =>
    writeFileSync(`${app}/${file}`, `${plist.build(content as PlistObject)}\n`)
  // The merge is shallow: a key in `infoPlist` replaces the template's whole value, lists
  // included, and the template's other keys stay.
  write('Info.plist', { ...(plist.parse(readFileSync(`${app}/Info.plist`, 'utf8')) as object), ...infoPlist })
  write('App.entitlements', entitlements)
  write('PrivacyInfo.xcprivacy', privacyInfo)
  copyFileSync('phone/ios/AppViewController.swift', `${app}/AppViewController.swift`)
  for (const [own, folder] of [
    ['AppIcon.png', `${app}/Assets.xcassets/AppIcon.appiconset`],
    ['Splash.png', `${app}/Assets.xcassets/Splash.imageset`],
  ] as const)
    for (const name of readdirSync(folder).filter(name => name.endsWith('.png')))
      copyFileSync(`phone/ios/${own}`, `${folder}/${name}`)

  // The additions keep the matched text and follow it, so the tapped message is handed on after
  // the template's own call for the connecting scene.
  edit(`${app}/SceneDelegate.swift`, [
    [/import Capacitor\n/, found => `${found}import UserNotifications\n`],
    [/\bCAPBridgeViewController\(\)/, 'AppViewController()'],
    [
      /^.*\(scene, willConnectTo: session, .*\n/m,
      found => `${found}
        // Capacitor listens for tapped messages only from here on, which may be too late for the one that started the app.
        // Should it hear of it twice, the app opens the record once.
        if let response = connectionOptions.notificationResponse {
            let center = UNUserNotificationCenter.current()
            center.delegate?.userNotificationCenter?(center, didReceive: response, withCompletionHandler: {})
        }
`,
    ],
    [
      /continue userActivity: NSUserActivity\) \{\n/,
      found => `${found}        // WeChat leads back by a link, and its plug-in waits for this note.
        NotificationCenter.default.post(name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": userActivity])
`,
    ],
  ])
  // Order matters: the settings are first removed wherever they stand, then written as a block
  // after each `INFOPLIST_FILE` line. The other way round, the removal would take the new block
  // too. A further `addFile` needs a sibling of its own, because the new ids are derived from the
  // sibling's and would otherwise clash.
  edit(`${project}/App/App.xcodeproj/project.pbxproj`, [
    addFile('AppViewController.swift', 'AppDelegate.swift'),
    addFile('PrivacyInfo.xcprivacy', 'config.xml'),
    [/developmentRegion = en;/, 'developmentRegion = "zh-Hans";'],
    [/\n\s*en,/, found => found + found.replace('en', '"zh-Hans"')],
    // Each setting stands once, for the app.
    [new RegExp(`^\\t+(${Object.keys(xcodeSettings).join('|')}) = .*\n`, 'gm'), ''],
    [
      /^\t+INFOPLIST_FILE = .*\n/gm,
      found =>
        found +
        Object.entries(xcodeSettings)
          .map(([name, value]) => `\t\t\t\t${name} = ${value};\n`)
          .join(''),
    ],
  ])
}
