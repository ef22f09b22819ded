package app.velta.documentcopy

import android.net.Uri
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File
import java.io.FileNotFoundException

/**
 * Copies a document for which a cloud drive may need minutes. The document picker would do so on the thread that draws,
 * and expo-file-system takes what a drive streams for an empty file.
 */
class DocumentCopyModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("DocumentCopy")

    // Expo's usual queue is one thread for all of its modules.
    AsyncFunction("copy") { from: Uri, to: Uri ->
      val document = appContext.reactContext?.contentResolver?.openInputStream(from) ?: throw FileNotFoundException()
      document.use { source -> File(to.path!!).outputStream().use { source.copyTo(it) } }
    }.runOnQueue(appContext.backgroundCoroutineScope)
  }
}
