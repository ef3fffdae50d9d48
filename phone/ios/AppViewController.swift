import Capacitor
import UIKit
import WebKit

/// The web view with the app, which fills the window.
class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        // A swipe from the edge goes back, as in other apps.
        webView?.allowsBackForwardNavigationGestures = true
        // Capacitor hears every frame. Some frames hold pages of strangers, which must not reach the phone or the session.
        guard let capacitor = webView?.navigationDelegate as? WebViewDelegationHandler else { return }
        capacitor.contentController.removeScriptMessageHandler(forName: "bridge")
        capacitor.contentController.add(MainFrameOnly(capacitor), name: "bridge")
    }
}

private class MainFrameOnly: NSObject, WKScriptMessageHandler {
    private let receiver: WKScriptMessageHandler

    init(_ receiver: WKScriptMessageHandler) {
        self.receiver = receiver
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        if message.frameInfo.isMainFrame {
            receiver.userContentController(controller, didReceive: message)
        }
    }
}

/// Apple's push service answers the app, and Capacitor's plug-in waits for these notes.
extension AppDelegate {
    @objc func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    @objc func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
}
