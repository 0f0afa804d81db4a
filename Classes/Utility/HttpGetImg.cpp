#include "Utility/HttpGetImg.h"

#include "engine/http.h"
#include "engine/notifications.h"
#include "engine/pictures.h"
#include "engine/sprite.h"

void HttpGetImg::GetHttpImg(const std::string& url, int key) {
    const auto keepPicture = [key](const HttpResponse& response) {
        logLine("%s completed", response.request.tag.c_str());
        if (!response.success) {
            logLine("response failed");
            logLine("error buffer: %s", response.error.c_str());
            return;
        }
        if (auto image = Image::decode(response.bytes)) {
            Pictures::keep(response.request.tag, std::move(*image));
            logLine("===========getQQIconSuccessful===================");
        }
        post("GET_QQFRIEND_ICON_NOTE", key);
    };
    Http::send({.url = url, .tag = std::to_string(key), .always = keepPicture});
}

void HttpGetImg::GetHttpFile(const std::string& url, Callback<const std::string&> onFileDataRecieved) {
    Http::send({.url = url, .always = [=](const HttpResponse& response) {
                    onFileDataRecieved(response.success ? response.bytes : "");
                }});
}

Sprite* HttpGetImg::CreateImg(Node* parent, SpriteFrame* picture, int tag) {
    if (!picture) return nullptr;
    Sprite* sprite = parent->addChild(Sprite::create(picture), 10, tag);
    sprite->position = parent->getContentSize().centre();
    return sprite;
}

void HttpGetImg::setImgSize(float width, float height, Sprite* sprite) {
    if (!sprite || sprite->getBounds().isEmpty()) return;
    sprite->scaleX = width / sprite->getContentSize().width;
    sprite->scaleY = height / sprite->getContentSize().height;
}
